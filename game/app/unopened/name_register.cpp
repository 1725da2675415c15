#include "game/app/unopened/name_register.h"

#include <algorithm>

#include "engine/scene/tween.h"
#include "game/data/user/player_name.h"
#include "game/ui/dialog/simple_dialog.h"

namespace {

constexpr float foldSeconds = 0.3f;
constexpr std::string_view NG_NAME_LIST[] = {" ", "　"};

}  // namespace

void NameRegister::setInit(Callback<std::string> registered) {
    _callback = std::move(registered);
    endEditName("");
    Tween::Scale(*_background, {1, 1, 1}, foldSeconds);
}

void NameRegister::endEditName(std::string name) {
    _name = std::move(name);
    _yesButton->interactable = !checkNgName();
}

bool NameRegister::checkNgName() const {
    const auto isInName = [this](std::string_view refused) { return _name.find(refused) != _name.npos; };
    return !PlayerName::Of(_name) || std::ranges::any_of(NG_NAME_LIST, isInName);
}

void NameRegister::yesButtonClick() {
    if (checkNgName()) {
        endEditName("");
        SimpleDialog::CreateOneButton("入力エラー", "入力された文字列は名前に使用できません。")->Show();
        return;
    }
    SimpleDialog::CreateTwoButton("プレイヤー名登録",
                                  "プレイヤー名を「" + _name + "」で登録します。\nよろしいでしょうか？",
                                  {this, [this] {
        userNameRegisterButtonClick();
    }})->Show();
}

Routine NameRegister::Close(Callback<std::string> then) {
    if (std::exchange(isClosing_, true)) co_return;
    const Tween fold = Tween::Scale(*_background, {1, 0, 1}, foldSeconds);
    co_await Until{[fold] { return fold.IsDone(); }};
    then(_name);
    object().Destroy();
}
