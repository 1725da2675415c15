// The scene "PresentSelect", between login and home: the player chooses one present from each set that the login has
// announced, and finds it in the present box. There is no other way out, so a set that can't be chosen from is passed over.
#pragma once

#include "engine/scene/template.h"
#include "engine/ui/widgets/scroll_view.h"
#include "game/data/user/login.h"
#include "game/parts/cards/big_card.h"
#include "game/parts/cards/card_ability_panel.h"
#include "game/rewards/select/present_select_content.h"
#include "game/ui/widgets/button_manager.h"

class PresentSelectControl : public Component {
    FIELDS(PresentSelectControl, Component,
        (Ref<Image>, _banner)
        (Ref<ScrollView>, _scrollRect)
        (Ref<Object>, _presentContentParent)
        (Prefab, _presentContentPrefab)
        (Ref<BigCard>, _card)
        (Ref<Text>, _name)
        (std::vector<Ref<Text>>, _stats)  // in the order of CardStats
        (Ref<CardAbilityPanel>, _ability)
        (Ref<ButtonManager>, _selectButton))
    ACTIONS(PresentSelectControl, OnClickGet)

    void Start() override { Next(); }

    void OnClickGet();

  private:
    void Next();
    bool CreatePresentList(const SelectReward& set);  // false when it knows none of them
    void SelectPresent(const Candidate& candidate);
    void Send();
    void GoHome();

    int _selectRewardId = 0;
    Candidate focused_;
};
