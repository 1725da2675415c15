#include "game/battle/engine/battle_status_manager.h"

#include <algorithm>

#include "game/battle/engine/fighter/battle_character_builder.h"

namespace battle {

using Fighters = std::vector<std::unique_ptr<BattleCharacterStatus>>;

bool BattleStatusManager::IsReady() {
    const auto hasFighters = [](const auto& wave) { return !wave->m_Characters.empty(); };
    return std::ranges::any_of(Team.m_TeamWaves, hasFighters) &&
           std::ranges::any_of(EnemyTeam.m_TeamWaves, hasFighters);
}

void BattleStatusManager::CreateIngameStatus(const team::PlayerTeamData& team,
                                             const team::EnemyTeamData& enemies) {
    Fighters members;
    for (size_t slot = 0; slot < team.Characters.size(); slot++)
        if (team.Characters[slot])
            if (auto fighter =
                    CreateFighter(*team.Characters[slot], slot == team::PlayerTeamData::SupporterSlot))
                members.push_back(std::move(fighter));
    Team.m_TeamWaves.clear();
    Team.m_TeamWaves.push_back(std::make_unique<BattleWaveStatus>(std::move(members)));

    EnemyTeam.m_TeamWaves.clear();
    for (const team::EnemyWaveData& wave : enemies.Waves) {
        Fighters fighters;
        for (const team::EnemyCharacter& enemy : wave.Characters)
            if (auto fighter = CreateFighter(enemy)) fighters.push_back(std::move(fighter));
        EnemyTeam.m_TeamWaves.push_back(std::make_unique<BattleWaveStatus>(std::move(fighters)));
    }
}

}  // namespace battle
