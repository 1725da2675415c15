#include "game/battle/hud/radar/wave_status.h"

#include "game/battle/engine/battle_information.h"
#include "game/battle/hud/hud_util.h"

namespace battle {

void WaveStatus::Update() {
    const BattleInformation* battle = BattleInformation::Instance;
    if (battle && battle->m_CurrentWave)
        ShowChildren(object(), battle->m_CurrentWave->HasBoss() == m_BossWaveEnable);
}

}  // namespace battle
