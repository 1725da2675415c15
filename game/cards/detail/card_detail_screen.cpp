#include "game/cards/detail/card_detail_screen.h"

#include "game/app/frame/common_message.h"
#include "game/data/story_hand_over.h"

void CardDetailScreen::Awake() { SetTitle(CommonMessage::DriverDetail, CommonMessage::MessageCardList); }

void CardDetailScreen::Show(const Card& card, CardTexts texts) {
    _sheet->Show(card, std::move(texts));
    _storyButton->SetActive(card.scenarioId != 0);
}

void CardDetailScreen::storyButtonClick() {
    storyHandOver = {._targetStoryType = AdvType::Card};
    ClickAndLeave("Story");
}
