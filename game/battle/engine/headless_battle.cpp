#include "game/battle/engine/headless_battle.h"

namespace battle {

std::optional<BattleOutcome> HeadlessBattle::Run(BattleRandom random) {
    if (!Start(std::move(random))) return {};
    while (!IsEnded() && m_Infomation->m_TurnCount < player_.turnsMax) Update();
    return outcome_;
}

// Each hit as its damage number would apply it.
void HeadlessBattle::PlayAction(UpdateSequenceFunction next) {
    for (BattleAttackStatus::Damage& planned : m_BattleAttackStatus.m_DamageList)
        while (planned.IsPending) {
            const BattleCharacterStatus& target = *planned.Character;
            BattleAttackStatus::Damage hit = planned;
            if (!IsDamageEnable(target.IsEnemy() ? -target.m_CharacterIndex : target.m_CharacterIndex, hit))
                planned.IsPending = false;  // the target has left its place
            hit.Character->SetDamage(hit.Character->m_Damage + hit.Value);
            OnDamage(hit, nullptr);
        }
    UpdateSequence = next;
}

void HeadlessBattle::ShowContinueDialog() {
    continued_++;
    OnSucsessQuestContinueApi();
}

}  // namespace battle
