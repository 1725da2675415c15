// The carousel of the character screen: everybody stands in an endless row, the one in the middle is named, and a tap
// pays a visit.
#pragma once

#include "game/parts/icon_menu_manager.h"
#include "game/team/driver/stand_chara_manager.h"
#include "game/ui/scroll/fixed_scroll_rect.h"

class StandCharaScroll : public Component {
    FIELDS(StandCharaScroll, Component,
        (Ref<FixedScrollRect>, _fixedScrollRect)
        (Ref<InfiniteScroll>, _infiniteScroll)
        (Ref<Object>, _arrows)
        (Ref<IconMenuManager>, _iconMenu))
    ACTIONS(StandCharaScroll, OnClickIcon)

    static constexpr int BASE_IN_COUNT = 5;  // so many are in view; if there are no more, they stand still
    static constexpr int Order = InfiniteScroll::Order + 1;  // sees the cells where they are drawn

    void Awake() override;
    void LateUpdate() override;

    // Once. They stand there as soon as their pictures are ready.
    Routine Show(std::vector<TrnCharacterData> characters);
    // Brings the character to the middle; an icon's tap on the one who is there already pays the visit.
    void SetStandCharaPos(int charaId, bool isClickIcon);
    void OnClickIcon(int charaId) { SetStandCharaPos(charaId, true); }
    StandCharaManager* GetStandChara(int charaId) const;  // not called yet; none when it is not in the row

  private:
    void SetStandCharaData(const TrnCharacterData& character, Object& item);
    void SetOpenCharaName();
    void Visit(int charaId);

    std::vector<Ref<StandCharaManager>> cells_;  // by the scroll view's index
    int _nowIndex = -1;                          // whose name is shown
};
