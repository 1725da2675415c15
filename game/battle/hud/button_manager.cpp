#include "game/battle/hud/button_manager.h"

namespace battle {

void ButtonManager::Awake() {
    ::ButtonManager::Awake();
    if (_seName.empty()) _seName = SoundName::Click;
    if (!beckoning_.IsDone()) beckoning_.RealTime();
}

}  // namespace battle
