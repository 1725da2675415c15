// The icons of the buffs and ailments of one fighter, in the order in which they came. More than four take turns: two
// rows fade into one another, a page each.
#pragma once

#include "engine/draw/sprite.h"
#include "engine/scene/object.h"
#include "game/battle/engine/fighter/battle_character_status.h"

namespace battle {

class StatusConditionView : public Component {
    FIELDS(StatusConditionView, Component,
        (std::vector<Ref<Object>>, m_iconParents))  // the two rows: each a group with four images

    static constexpr size_t MAX_ICON_NUM = 4;

    // Follows it in the place of any other; free for the same one.
    void Setup(BattleCharacterStatus& fighter);
    void Disable();  // follows nobody

    void Update() override;

  private:
    struct StatusIcon {
        int statusCondition;  // its serial number
        SpritePtr iconImage;
    };

    void OnAddStatusCondition(const Condition& condition);
    void OnRemoveStatusCondition(const Condition& condition);
    void Refresh();
    void SetupStatusIcon(size_t row);
    void StartCrossFade();
    void SetValue(float faded);

    BattleCharacterStatus* fighter_ = nullptr;
    std::vector<StatusIcon> m_StatusIcons;
    size_t m_CurrentViewIndex = 0;  // the row on show
    size_t m_ViewIndex = 0;         // the page on show, or fading in
    float m_TimeLeft = 1;           // until the next page
    bool m_IsCrossfading = false;
};

}  // namespace battle
