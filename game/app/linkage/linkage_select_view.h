// Where the player chooses the direction: to enter a code of the other edition, or to issue one for it.
#pragma once

#include "engine/ui/widgets/button.h"

class LinkageSelectView : public Component {
    FIELDS(LinkageSelectView, Component,
        (Ref<Button>, _spToPcButton))
    ACTIONS(LinkageSelectView, OnClickInput, OnClickIssue)

    void OnEnable() override;  // a device without an account has nothing to issue
    void OnClickInput();
    void OnClickIssue();
};
