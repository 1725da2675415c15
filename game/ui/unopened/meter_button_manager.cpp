#include "game/ui/unopened/meter_button_manager.h"

#include "engine/scene/game.h"

void MeterButtonManager::Update() {
    Button::Update();
    if (!_isButtonDown) return;
    _downTime += Game::Current().DeltaTime();
    if (_downTime > tapSeconds) _event();
}

void MeterButtonManager::OnPressed(const Pointer& pointer) {
    _isButtonDown = interactable;
    Button::OnPressed(pointer);
}

void MeterButtonManager::LetGo() {
    if (!std::exchange(_isButtonDown, false)) return;
    if (std::exchange(_downTime, 0.0f) < tapSeconds) _event();
}

void MeterButtonManager::OnReleased(const Pointer& pointer) {
    LetGo();
    Button::OnReleased(pointer);
}

void MeterButtonManager::OnLeft(const Pointer& pointer) {
    LetGo();
    Button::OnLeft(pointer);
}
