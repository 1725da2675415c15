#include "game/battle/control/battle_initializer.h"

#include "engine/scene/game.h"
#include "game/battle/setup/battle_parameter.h"

namespace battle {

void BattleInitializer::Awake() {
    auto* display = Get<BattleSceneControlInspector>();
    if (!display || Game::Current().Find<BattleSceneControl>())
        return Log::Error(
            "cannot start a battle at {}: it has no BattleSceneControlInspector, or another battle is open",
            object().Path());
    const bool isMulti = BattleParameter::Instance().m_BattleMode == BattleParameter::Mode::Multi;
    auto* control =
        static_cast<BattleSceneControl*>(object().Add(isMulti ? MultiControl() : SingleControl()));
    display->SetBattleControl(*control, isMulti);
}

}  // namespace battle
