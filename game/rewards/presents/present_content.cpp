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
    note_ = NoteOf(present);
    _line->Show(note_);
    _line->SetDeadline(present.limit_date, !_isGet && _filterType != PresentKind::Other);
}

void PresentContent::CheckButtonClick() {
    constexpr const char* title = "確認";
    if (_isGet) return RewardDialog::CreateOneButton(title, note_, {})->Show();
    if (_filterType == PresentKind::Other)
        return RewardDialog::CreateOneButton(title, note_, _callback)->Show();
    RewardDialog::CreateTwoButton(title, note_, _callback)->Show();
}
