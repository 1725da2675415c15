#include "game/quest/unopened/preparation_control.h"

#include "game/app/frame/common_message.h"

void PreparationControl::Start() {
    SetTitle("クエスト準備", CommonMessage::MessageQuestMap);
    OfferWays(false);
}

void PreparationControl::OfferWays(bool offer) {
    _friendButton->SetActive(!offer);
    _storyButton->SetActive(offer);
    _battleButton->SetActive(offer);
}
