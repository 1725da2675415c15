// The scene in which an account moves between this edition and the PC's: it issues an ID and password for the other one,
// or takes over the account of an ID and password that the other one issued.
#pragma once

#include <vector>

#include "game/app/linkage/input_linkage_code_view.h"
#include "game/app/linkage/linkage_confirm_view.h"
#include "game/app/linkage/linkage_select_view.h"
#include "game/app/linkage/output_linkage_code_view.h"

class DataLinkageViewControl : public Component {
  public:
    enum class View { EMPTY, LINKAGE_SELECT, OUTPUT_LINKAGE_CODE, INPUT_LINKAGE_CODE, LINKAGE_CONFIRM };

    FIELDS(DataLinkageViewControl, Component,
        (Ref<LinkageSelectView>, _linkageSelectView)
        (Ref<OutputLinkageCodeView>, _outputLinkageCodeView)
        (Ref<InputLinkageCodeView>, _inputLinkageCodeView)
        (Ref<LinkageConfirmView>, _linkageConfirmView))
    ACTIONS(DataLinkageViewControl, Back, AttentionButtonClick)

    void Start() override { SwitchView(View::LINKAGE_SELECT); }
    void SwitchView(View view);  // leaves a way back
    void Back();                 // from the first view to the title
    void AttentionButtonClick();

  private:
    void Show(View view);

    std::vector<View> _viewStack;  // to go back to
    View _currentView = View::EMPTY;
};
