#include "game/app/bridges/quit_on_escape_or_back.h"

#include "engine/ui/input.h"
#include "engine/ui/widgets/input_field.h"

void QuitOnEscapeOrBack::Update() {
    const Input& input = Input::Current();
    // A field loses focus in the same frame as the key press, so this checks the frame before.
    if (std::exchange(isTyping_, dynamic_cast<InputField*>(input.Selected()) != nullptr)) return;
    if (input.KeyWentDown(Key::Escape) || input.KeyWentDown(Key::Back)) Game::Current().quit = true;
}
