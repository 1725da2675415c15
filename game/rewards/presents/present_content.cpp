#include "game/rewards/presents/present_content.h"

#include "game/rewards/reward_dialog.h"

RewardNote PresentContent::NoteOf(const TrnPresentData& present) {
    return {present.title, present.message, present.present_type, present.present_id};
}

void PresentContent::SetPresent(const TrnPresentData& present, Callback<> receive) {
    _filterType = KindOfPresent(present.present_type, present.present_id);
    _isGet = present.active_flg == 0;
    _callback = std::move(receive);
    _checkButton->Get<Image>()->sprite = _isGet ? _buttonConfirmed : _buttonConfirmation;
    _readyMark->SetActive(!_isGet);
    _line->Show(NoteOf(present));
    _line->SetDeadline(present.limit_date, !_isGet && _filterType != PresentKind::Other);
}

void PresentContent::CheckButtonClick() {
    const RewardDialog::Look look{"確認", _line->Picture(), _line->_title->text, _line->_message->text};
    if (_isGet) return RewardDialog::CreateOneButton(look, {})->Show();
    if (_filterType == PresentKind::Other) return RewardDialog::CreateOneButton(look, _callback)->Show();
    RewardDialog::CreateTwoButton(look, _callback)->Show();
}
