#include "game/quest/skip/quest_skip_dialog.h"

#include "game/data/common_data.h"
#include "game/quest/skip/skip_frame.h"
#include "game/ui/dialog/dialog_manager.h"

QuestSkipDialog* QuestSkipDialog::CreateTwoButton(std::string title, DeckRows decks, std::string questTitle,
                                                  int ap, int exp, Callback<int, int> positive,
                                                  Callback<> negative, ButtonType positiveButton,
                                                  ButtonType negativeButton) {
    auto* dialog = DialogManager::Instance()->CreateDialog<QuestSkipDialog>(
        "Common/Prefabs/Manager/Dialog/Contents/QuestSkipContent");
    dialog->object().name = "QuestSkipDialogContents";
    dialog->Frame->SetTitleLabel(std::move(title));
    StandBelowHeader(*dialog);

    dialog->_teamPager->Setup(std::move(decks), positiveButton, {dialog, [dialog, positive](int deckNumber) {
        positive(dialog->_skipCount->Count(), deckNumber);
    }});
    dialog->AddClosingButton(negativeButton, DialogFrame::ButtonPosition::Left, std::move(negative));

    dialog->_questTitle->text = std::move(questTitle);
    dialog->_baseAp = ap;
    dialog->_baseExp = exp;
    const int affordable = ap > 0 ? CommonData::_header.Ap() / ap : VALUE_MAX;
    dialog->_skipCount->SetRange(VALUE_MIN, std::clamp(affordable, VALUE_MIN, VALUE_MAX));
    return dialog;
}

void QuestSkipDialog::OnCountChanged(int count) {
    _apText->text = std::to_string(int64_t{_baseAp} * count);
    _expText->text = std::to_string(int64_t{_baseExp} * count);
}
