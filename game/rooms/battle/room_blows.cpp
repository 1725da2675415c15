#include "game/rooms/battle/room_blows.h"

namespace battle {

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
