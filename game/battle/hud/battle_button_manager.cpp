#include "game/battle/hud/battle_button_manager.h"

namespace battle {

void BattleButtonManager::Awake() {
    ButtonManager::Awake();
    if (_seName.empty()) _seName = SoundName::Click;
    if (!beckoning_.IsDone()) beckoning_.RealTime();
}

}  // namespace battle
