#include "game/rewards/presents/present_content.h"

#include "game/rewards/reward_dialog.h"

namespace {

PresentContent::Kind KindOf(const TrnPresentData& present) {
    using enum PresentContent::Kind;
    const auto type = RewardType(present.present_type);
    if (present.present_id == 0) return Other;
    if (type == RewardType::Item) return Item;
    return type == RewardType::TovCard || type == RewardType::SceneCard ? Card : Other;
}

}  // namespace

RewardNote PresentContent::NoteOf(const TrnPresentData& present) {
    return {present.title, present.message, present.present_type, present.present_id};
}

void PresentContent::SetPresent(const TrnPresentData& present, Callback<> receive) {
    _filterType = KindOf(present);
    _isGet = present.active_flg == 0;
    _callback = std::move(receive);
    _checkButton->Get<Image>()->sprite = _isGet ? _buttonConfirmed : _buttonConfirmation;
    _readyMark->SetActive(!_isGet);
    _line->Show(NoteOf(present));
    _line->SetDeadline(present.limit_date, !_isGet && _filterType != Kind::Other);
}

void PresentContent::CheckButtonClick() {
    const RewardDialog::Look look{"確認", _line->Picture(), _line->_title->text, _line->_message->text};
    if (_isGet) return RewardDialog::CreateOneButton(look, {})->Show();
    if (_filterType == Kind::Other) return RewardDialog::CreateOneButton(look, _callback)->Show();
    RewardDialog::CreateTwoButton(look, _callback)->Show();
}
