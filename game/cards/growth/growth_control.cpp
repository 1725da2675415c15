#include "game/cards/growth/growth_control.h"

#include <fmt/format.h>

#include <utility>

#include "engine/base/log.h"
#include "game/app/audio/simple_audio_manager.h"
#include "game/app/frame/common_manager.h"
#include "game/app/scenes/transition_manager.h"
#include "game/assets/resource_manager.h"
#include "game/data/card/card_hand_over.h"
#include "game/data/common_data.h"
#include "game/tutorial/scene_tutorial_manager.h"
#include "game/ui/dialog/simple_dialog.h"

void GrowthPanel::ShowAbility(const Card& card, int level) {
    CardTexts texts = CardTexts::Of(card);
    texts.AbilityLevel = fmt::format("+{}", level);
    _abilityBase->Show(card, texts);
}

void GrowthPanel::ShowPrice(int cost, int held) {
    _consumption->text = std::to_string(cost);
    _consumption->color = held < cost ? Color{1, 0, 0, 1} : Color{1, 1, 1, 1};
    _possession->text = std::to_string(held);
}

bool GrowthControl::Open(const Screen& screen, Card& handedOver) {
    screen_ = screen;
    handedOver_ = &handedOver;
    card_ = handedOver;
    CommonManager::Instance()->setTitleAndMessage(screen.title, screen.message);
    SceneTutorialManager::Open(screen.scene, 1);
    if (!card_) Log::Error("{} was opened without a card", screen.scene);
    return static_cast<bool>(card_);
}

void GrowthControl::ChangeCard() {
    cardHandOver.select._sceneType =
        static_cast<int>(screen_.view) - static_cast<int>(Card::ViewType::REINFORCE);
    cardHandOver.list._currentViewType = screen_.view;
    TransitionManager::Instance()->LoadSceneEffect("CardList");
}

bool GrowthControl::CheckCoins(int cost) {
    if (CommonData::_header.TovCoin() >= cost) return true;
    SimpleDialog::CreateOneButton("TOVコイン不足", "\nTOVコインが足りません。")->Show();
    return false;
}

Card GrowthControl::Become(Card grown) {
    *handedOver_ = cardHandOver.detail = grown;
    return std::exchange(card_, std::move(grown));
}

void GrowthControl::Finish(int voiceCharaId) {
    _animeControl->LiftMask();
    SimpleAudioManager::Instance()->PlayVoice(
        fmt::format("C{:03}{}", voiceCharaId, screen_.voice),
        ResourceManager::GetResourcePath(ResourceManager::Voice, voiceCharaId));
}
