#include "game/api/shell.h"

#include "game/api/connection_manager.h"

namespace {

Routine Open(Component&, std::string scene) {
    if (Shell::IsChangingScene) co_await Until{[] { return !Shell::IsChangingScene(); }};
    if (Shell::ChangeScene) Shell::ChangeScene(std::move(scene));
}

}  // namespace

void Shell::Tell(std::string title, std::string message, Callback<> onOk) {
    if (ShowMessage) ShowMessage(std::move(title), std::move(message), std::move(onOk));
}

void Shell::Ask(std::string title, std::string message, Callback<> onOk, Callback<> onCancel) {
    if (ShowQuestion)
        ShowQuestion(std::move(title), std::move(message), std::move(onOk), std::move(onCancel));
    else
        onCancel();
}

void Shell::OpenScene(std::string scene) { Open(*ConnectionManager::Instance(), std::move(scene)); }
