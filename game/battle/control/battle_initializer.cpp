#include "game/battle/control/battle_initializer.h"

#include "game/battle/setup/battle_parameter.h"

namespace battle {

void BattleInitializer::Awake() {
    const bool isMulti = BattleParameter::Instance().m_BattleMode == BattleParameter::Mode::Multi;
    auto* control =
        static_cast<BattleSceneControl*>(object().Add(isMulti ? MultiControl() : SingleControl()));
    Get<BattleSceneControlInspector>()->SetBattleControl(*control, isMulti);
}

}  // namespace battle
