// The screen of gifts: a visit to the character whom the hand-over names. A gift raises the bond and is answered with a face,
// a voice and words; the scenarios that it opens are played when the voice has ended.
#pragma once

#include <optional>

#include "engine/scene/template.h"
#include "game/api/endpoints/scenarios.h"
#include "game/data/card/card.h"
#include "game/data/master/scenarios.h"
#include "game/parts/icon_menu_manager.h"
#include "game/social/communication/communication_character_manager.h"
#include "game/social/communication/communication_effect_control.h"
#include "game/social/communication/gift_show.h"

class CommunicationControl : public Component {
    FIELDS(CommunicationControl, Component,
        (Ref<Image>, _badkGround)
        (Ref<CommunicationCharacterManager>, _characterObject)
        (Ref<CommunicationEffectControl>, _effect)
        (Ref<GiftShow>, _show)
        (Ref<IconMenuManager>, _iconMenu)
        (std::vector<Ref<Object>>, _bondButtons)  // for the gift and the two kinds of scenario
        (Prefab, _characterDetailPrefab)
        (Prefab, _characterDetailTwinsPrefab)
        (Ref<Object>, _viewParent)
        (Ref<Object>, _transitionAdvButtonObj))
    ACTIONS(CommunicationControl, PresentButtonClick, ProfileButtonClick, TovCardButtonClick, SceneCardButtonClick,
            ComScenarioButtonClick, CardScenarioButtonClick, OnClickTransitionAdv, OnClickSelectedCharacter)

    void Start() override { LoadBackGround(); }

    void PresentButtonClick();
    void ProfileButtonClick();
    void TovCardButtonClick() { OpenCards(CardType::TOV); }
    void SceneCardButtonClick() { OpenCards(CardType::SCENE); }
    void ComScenarioButtonClick() { OpenStories(AdvType::Communication); }
    void CardScenarioButtonClick() { OpenStories(AdvType::Card); }
    void OnClickTransitionAdv();
    void OnClickSelectedCharacter(int charaId);

  private:
    Routine LoadBackGround();
    void SetPickupCharacter(int charaId);
    void SetBgSprite();
    TrnCharacterData RecordOf(int charaId) const;  // without points, when the reply has none

    void ConnectCommunication(int charaId, int itemId, int useCount);
    void ExecuteCommunication(int charaId, int itemId);
    void PlayRandumVoice(int charaId, int number);
    void PlayAdv();

    void OpenCards(CardType type);
    void OpenStories(AdvType tab);

    std::vector<SpritePtr> _BgSpriteList;
    size_t missingBackgrounds_ = 0;
    std::optional<ResponseCommunication> _response;  // the latest
    std::vector<int> openedAdvIds_;  // not played yet: a second gift does not lose the first one's
    bool _playngAnimation = false;   // from a gift's reply to the end of its voice
    Tween voice_;                    // runs for as long
};
