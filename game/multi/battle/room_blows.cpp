#include "game/multi/battle/room_blows.h"

#include <algorithm>

namespace battle {

namespace {

bool Heals(const AbilityStatus& ability) {
    return std::ranges::any_of(ability.m_Params, [](const AbilityParam& param) {
        const Condition& lasting = param.m_Condition;
        return param.m_ActionMode == AbilityMode::Recovery ||
               (lasting.AilmentType == StatusAilmentType::ShieldControl && lasting.Pattern == 1);
    });
}

bool CanHeal(const BattleCharacterStatus& enemy) {
    return (enemy.m_ActiveAbility && Heals(*enemy.m_ActiveAbility)) ||
           (enemy.m_NormalAttackAbility && Heals(*enemy.m_NormalAttackAbility)) ||
           std::ranges::any_of(enemy.m_PassiveAbilities, Heals);
}

}  // namespace

int LeastTotal(const BattleWaveStatus& wave) {
    bool hasHealer = false;
    int largestShield = 0;
    for (const auto& enemy : wave.m_Characters) {
        hasHealer |= CanHeal(*enemy);
        largestShield = std::max(largestShield, enemy->m_ShieldMax);
    }
    return hasHealer ? -largestShield : 0;
}

std::vector<RoomBlow> MissingBlows(const BattleWaveStatus& wave, const std::map<int, int>& totals) {
    std::vector<RoomBlow> blows;
    std::optional<RoomBlow> held;
    for (const auto& [target, total] : totals) {
        BattleCharacterStatus* enemy = EnemyAt(wave, target);
        if (!wave.IsSortieCharacter(enemy) || !enemy->IsAlive() || total == enemy->m_Damage) continue;
        RoomBlow blow{enemy, total - enemy->m_Damage, total >= enemy->ShieldMax()};
        if (blow.showsRetreat && (enemy->IsBoss() || enemy->IsParts())) {
            if (!held) {
                held = blow;
                continue;
            }
            if (enemy->IsBoss()) std::swap(blow, *held);
            blow.showsRetreat = false;
        }
        blows.push_back(blow);
    }
    if (held) blows.push_back(*held);
    return blows;
}

}  // namespace battle
