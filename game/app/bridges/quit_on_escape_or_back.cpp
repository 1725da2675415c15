#include "game/app/bridges/quit_on_escape_or_back.h"

#include "engine/ui/input.h"

void QuitOnEscapeOrBack::Update() {
    const Input& input = Input::Current();
    if (input.KeyWentDown(Key::Escape) || input.KeyWentDown(Key::Back)) Game::Current().quit = true;
}
