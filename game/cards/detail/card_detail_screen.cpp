#include "game/cards/detail/card_detail_screen.h"

#include "game/app/frame/common_manager.h"
#include "game/app/frame/common_message.h"
#include "game/app/frame/leave_screen.h"
#include "game/audio/simple_audio_manager.h"
#include "game/data/story_hand_over.h"
#include "game/ui/frame/effect_control.h"

void CardDetailScreen::ShowTitle() {
    CommonManager::Instance()->setTitleAndMessage(CommonMessage::DriverDetail,
                                                  CommonMessage::MessageCardList);
}

void CardDetailScreen::Show(const Card& card, CardTexts texts) {
    _sheet->Show(card, std::move(texts));
    _storyButton->SetActive(card.scenarioId != 0);
    if (card.scenarioId != 0) StoryHandOver::_targetStoryType = AdvType::Card;
}

void CardDetailScreen::Unfold() {
    EffectControl::setStart();
    CommonManager::Instance()->setEndEffectAction({this, &EffectControl::setEnd});
}

void CardDetailScreen::Leave(std::string scene) {
    SimpleAudioManager::Instance()->PlaySE(SoundName::Click);
    LeaveScreen(this, std::move(scene));
}

void CardDetailScreen::storyButtonClick() {
    StoryHandOver::ScrollInit();
    StoryHandOver::_targetStoryType = AdvType::Card;
    Leave("Story");
}
