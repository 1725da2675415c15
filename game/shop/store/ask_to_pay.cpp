#include "game/shop/store/ask_to_pay.h"

#include "game/parts/rewards/reward_slot.h"
#include "game/ui/dialog/simple_dialog.h"

void AskToPay(std::string title, std::string question, SpritePtr picture, Callback<> accept) {
    SimpleDialog& dialog =
        *SimpleDialog::CreateTwoButton(std::move(title), std::move(question), std::move(accept));
    Object* slot = Templates::Create("Subject", &dialog.object());
    slot->Get<RewardSlot>()->_icon->sprite = std::move(picture);
    dialog.LeaveRoomAbove(slot->Size().y);
    dialog.Show();
}
