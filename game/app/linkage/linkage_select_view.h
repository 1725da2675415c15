// Where the player chooses the direction: to enter a code of the other edition, or to issue one for it.
#pragma once

#include "engine/ui/widgets/button.h"

class LinkageSelectView : public Component {
    FIELDS(LinkageSelectView, Component,
        (Ref<Image>, _titleImage)
        (Ref<Button>, _pcToSpButton)
        (Ref<Button>, _spToPcButton))

    void OnEnable() override;  // as the phone edition has it
    void SetupFromPC();        // not called yet: in the PC edition the two directions mean the opposite

  private:
    void Setup(std::string_view title, Button& input, Button& issue);
    void OnClickInput();
    void OnClickIssue();
};
