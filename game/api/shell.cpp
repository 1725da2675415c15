#include "game/api/shell.h"

void Shell::Tell(std::string title, std::string message, Callback<> onOk) {
    if (ShowMessage) ShowMessage(std::move(title), std::move(message), std::move(onOk));
}

void Shell::Ask(std::string title, std::string message, Callback<> onOk, Callback<> onCancel) {
    if (ShowQuestion)
        ShowQuestion(std::move(title), std::move(message), std::move(onOk), std::move(onCancel));
    else
        onCancel();
}

void Shell::OpenScene(std::string scene) {
    if (ChangeScene) ChangeScene(std::move(scene));
}
