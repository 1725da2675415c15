#include "game/app/title/rule_dialog.h"

#include "game/app/web/web_view_dialog.h"
#include "game/audio/simple_audio_manager.h"
#include "game/data/game_settings.h"
#include "game/ui/dialog/dialog_manager.h"

RuleDialog* RuleDialog::Create(std::string title, std::string message, Callback<> positive,
                               Callback<> negative) {
    using Type = DialogFrame::ButtonType;
    using Position = DialogFrame::ButtonPosition;
    auto* dialog = DialogManager::Instance()->CreateDialog<RuleDialog>(
        "Common/Prefabs/Manager/Dialog/Contents/RuleContents");
    dialog->Frame->SetTitleLabel(std::move(title));
    if (dialog->_contentsText) dialog->_contentsText->text = std::move(message);
    dialog->AddClosingButton(Type::Cancel, Position::Left, std::move(negative));
    dialog->_yesButton = dialog->AddClosingButton(Type::OK, Position::Right, std::move(positive));
    dialog->_yesButton->interactable = false;
    return dialog;
}

void RuleDialog::ruleButtonClick() {
    WebViewDialog::Create(GameSettings::WEBVIEW_RULE);
    _rule->SetOn(true);
}

void RuleDialog::privacyPolicyButtonClick() {
    WebViewDialog::Create(GameSettings::WEBVIEW_PRIVACY_POLICY);
    _privacyPolicy->SetOn(true);
}

void RuleDialog::OnClickNoLinkText(std::string pattern) {
    (pattern == "Rule" ? _rule : _privacyPolicy)->SetOn(true);
}

void RuleDialog::toggleOnValueChange(bool) {
    SimpleAudioManager::Instance()->PlaySE(SoundName::Toggle);
    _yesButton->interactable = _rule->on && _privacyPolicy->on;
}
