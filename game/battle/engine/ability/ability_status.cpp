#include "game/battle/engine/ability/ability_status.h"

#include "game/battle/engine/fighter/battle_character_status.h"
#include "game/data/amount.h"

namespace battle {

int AbilityParam::AttackValueOf(const BattleCharacterStatus& attacker) const {
    if (m_ActionMode == AbilityMode::Recovery)
        return Limit(-(static_cast<float>(attacker.ShieldMax()) * (m_AttackInfo.m_AttackRatio / 100)));
    int stat = 0;
    switch (m_BufferType) {
        case BufferType::Attack: stat = attacker.Attack(); break;
        case BufferType::Defense: stat = attacker.Defense(); break;
        case BufferType::Mobility: stat = attacker.Mobility(); break;
        case BufferType::ShieldMax: stat = attacker.ShieldMax(); break;
        default: break;
    }
    return std::max(stat, 1);
}

}  // namespace battle
