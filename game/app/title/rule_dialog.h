// Asks a new player to agree to the terms and the privacy policy: OK can be pressed once both are ticked. Opening a text
// ticks it.
#pragma once

#include "engine/ui/text.h"
#include "engine/ui/widgets/toggle.h"
#include "game/ui/dialog/dialog_contents.h"

class RuleDialog : public DialogContents {
    FIELDS(RuleDialog, DialogContents,
        (Ref<Text>, _contentsText)
        (Ref<Toggle>, _rule)
        (Ref<Toggle>, _privacyPolicy))
    ACTIONS(RuleDialog, ruleButtonClick, privacyPolicyButtonClick, OnClickNoLinkText, toggleOnValueChange)

    static RuleDialog* Create(std::string title, std::string message, Callback<> positive,
                              Callback<> negative);

    void ruleButtonClick();
    void privacyPolicyButtonClick();
    // Ticks without opening: "Rule" the terms, all else the policy.
    void OnClickNoLinkText(std::string pattern);
    void toggleOnValueChange(bool on);

  private:
    Ref<ButtonManager> _yesButton;
};
