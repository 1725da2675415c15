#include "game/app/linkage/data_linkage_view_control.h"

#include "game/api/shell.h"
#include "game/app/web/web_view_dialog.h"
#include "game/data/game_settings.h"

void DataLinkageViewControl::SwitchView(View view) {
    if (_currentView != View::EMPTY) _viewStack.push_back(_currentView);
    Show(view);
}

void DataLinkageViewControl::Back() {
    if (_viewStack.empty()) return Shell::OpenScene("Title");
    const View last = _viewStack.back();
    _viewStack.pop_back();
    Show(last);
}

void DataLinkageViewControl::Show(View view) {
    _currentView = view;
    const auto show = [&](Component& panel, View own) { panel.object().SetActive(view == own); };
    show(*_linkageSelectView, View::LINKAGE_SELECT);
    show(*_outputLinkageCodeView, View::OUTPUT_LINKAGE_CODE);
    show(*_inputLinkageCodeView, View::INPUT_LINKAGE_CODE);
    show(*_linkageConfirmView, View::LINKAGE_CONFIRM);
}

void DataLinkageViewControl::AttentionButtonClick() { WebViewDialog::Create(GameSettings::WEBVIEW_PC_SP); }
