#include "game/battle/hud/radar/wave_status.h"

#include "game/battle/engine/battle_information.h"
#include "game/battle/hud/hud_util.h"

namespace battle {

void WaveStatus::Update() {
    const BattleInformation* battle = BattleInformation::Instance;
    if (!battle || !battle->m_CurrentWave) return;
    const BattleWaveStatus& wave = *battle->m_CurrentWave;
    ShowChildren(object(), wave.HasBoss() == m_BossWaveEnable);
    const int missing = std::max(0, BattleWaveStatus::SortieMax - static_cast<int>(wave.m_Characters.size()));
    object().SetPosition({_panelSpace * static_cast<float>(missing), 0, 0});
}

}  // namespace battle
