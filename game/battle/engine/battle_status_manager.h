// Hands both sides over from where a battle is set up to where it is fought. The next set-up replaces them.
#pragma once

#include <memory>
#include <vector>

#include "game/battle/engine/fighter/battle_start_data.h"
#include "game/battle/engine/turn/battle_wave_status.h"

class Prefab;

namespace battle {

// One side's waves: one for the player, one for each wave of enemies.
struct BattleTeamStatus {
    std::vector<std::unique_ptr<BattleWaveStatus>> m_TeamWaves;

    int WaveCount() const { return static_cast<int>(m_TeamWaves.size()); }
};

struct BattleStatusManager {
    static inline BattleTeamStatus Team;
    static inline BattleTeamStatus EnemyTeam;
    static inline std::shared_ptr<const Prefab> Background;

    // False when a side has nobody to fight.
    static bool IsReady();
    static void CreateIngameStatus(const team::PlayerTeamData& team, const team::EnemyTeamData& enemies);
};

}  // namespace battle
