#include "game/battle/engine/turn/battle_lockon.h"

#include "game/battle/engine/battle_information.h"

namespace battle {

BattleCharacterStatus* BattleLockon::LockonTarget() {
    const BattleWaveStatus* wave = battle_.m_CurrentWave;
    if (!wave) return nullptr;
    if (wave->IsSortieCharacter(m_LockonTarget)) return m_LockonTarget;
    const auto first =
        std::ranges::find_if(wave->m_SortieCharacters, [](auto* enemy) { return enemy != nullptr; });
    ChangeTarget(first == wave->m_SortieCharacters.end() ? nullptr : *first);
    return m_LockonTarget;
}

void BattleLockon::ChangeTarget(BattleCharacterStatus* enemy) {
    if (std::exchange(m_LockonTarget, enemy) != enemy && enemy)
        OnChangeTargetHandler(enemy->m_WeakAttributes);
}

void BattleLockon::SetLockonTarget(BattleCharacterStatus* enemy) {
    const BattleWaveStatus* wave = battle_.m_CurrentWave;
    ChangeTarget(wave && wave->IsSortieCharacter(enemy) ? enemy : LockonTarget());
}

int BattleLockon::LockonTargetIndex() {
    const BattleCharacterStatus* target = LockonTarget();
    return target ? battle_.m_CurrentWave->GetSortieCharacterIndex(target) : -1;
}

void BattleLockon::SetLockonTargetIndex(int slot) {
    const BattleWaveStatus* wave = battle_.m_CurrentWave;
    if (!wave) return;
    ChangeTarget(wave->At(wave->GetCharacterIndexFromSortie(slot)));
    LockonTarget();
}

void BattleLockon::LockonEnemy(BattleCharacterStatus* enemy, BattleCharacterStatus* target) {
    const auto known = std::ranges::find(m_EnemyLockonTarget, enemy, &EnemyLockon::From);
    if (known == m_EnemyLockonTarget.end())
        m_EnemyLockonTarget.push_back({enemy, target});
    else
        known->Target = target;
}

BattleCharacterStatus* BattleLockon::GetLockonEnemy(const BattleCharacterStatus* enemy) const {
    const auto known = std::ranges::find(m_EnemyLockonTarget, enemy, &EnemyLockon::From);
    return known == m_EnemyLockonTarget.end() ? nullptr : known->Target;
}

FighterList BattleLockon::GetLockonTargetEnemies(const BattleCharacterStatus* target) const {
    FighterList enemies;
    for (const EnemyLockon& pair : m_EnemyLockonTarget)
        if (pair.Target == target) enemies.push_back(pair.From);
    return enemies;
}

void BattleLockon::Update() {
    const auto stands = [](const BattleCharacterStatus* fighter, const BattleWaveStatus& side) {
        return fighter && fighter->IsAlive() && side.IsSortieCharacter(fighter);
    };
    std::erase_if(m_EnemyLockonTarget, [&](const EnemyLockon& pair) {
        return !stands(pair.From, *battle_.m_CurrentWave) || !stands(pair.Target, *battle_.m_CurrentTeam);
    });
}

void BattleLockon::ClearLockonTarget() {
    m_LockonTarget = nullptr;
    m_EnemyLockonTarget.clear();
}

}  // namespace battle
