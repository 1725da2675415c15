#include "game/quest/start/friend_select_dialog.h"

#include "game/ui/dialog/dialog_manager.h"

FriendSelectDialog* FriendSelectDialog::CreateTwoButton(std::string title, DeckRows decks,
                                                        Supporters supporters,
                                                        Callback<FriendSelectCharacterCell*, int> positive,
                                                        Callback<> negative, ButtonType positiveButton,
                                                        ButtonType negativeButton) {
    auto* dialog = DialogManager::Instance()->CreateDialog<FriendSelectDialog>(
        "Common/Prefabs/Manager/Dialog/Contents/FriendSelectContent");
    dialog->object().name = "FriendSelectDialogContents";
    dialog->Frame->SetTitleLabel(std::move(title));
    const Vec2 size = dialog->Frame->object().Size();
    dialog->Frame->setFrameSize(size.x + 200, size.y + 120);

    dialog->_teamPager->Setup(std::move(decks), positiveButton, {dialog, [dialog, positive](int deckNumber) {
        positive(dialog->_friendSelectScrollControl->CurrentSelectFriend.Get(), deckNumber);
    }});
    dialog->AddClosingButton(negativeButton, DialogFrame::ButtonPosition::Left, std::move(negative));
    dialog->_friendSelectScrollControl->CreateFriendCell(std::move(supporters));
    return dialog;
}
