#include "game/battle/unopened/condition_effects.h"

#include "game/battle/setup/battle_resource.h"

namespace battle {

namespace {

// Buffs come before ailments.
Condition* FindCondition(BattleCharacterStatus& fighter, int Condition::* field, int value) {
    for (ConditionList* list : {&fighter.m_Buffers, &fighter.m_StatusAilments})
        for (size_t i = 0; i < list->size(); i++)
            if ((*list)[i].condition.*field == value) return &(*list)[i].condition;
    return nullptr;
}

}  // namespace

bool ConditionEffects::ShowNext(const BattleWaitScene& scene, const BattleWaveStatus& team) {
    for (const Ref<Object>& effect : std::exchange(m_ParticleEffects, {}))
        if (effect) effect->Destroy();
    for (const auto& record : scene.GetCharacters()) {
        const int slot = record.Character ? record.Character->m_CharacterIndex : 0;
        BattleCharacterStatus* fighter = team.At(team.GetCharacterIndexFromSortie(slot - 1));
        Condition* condition =
            fighter ? FindCondition(*fighter, &Condition::m_PlayId, m_CurrentPlayEffectId) : nullptr;
        if (!condition) continue;
        condition->m_PlayId = None;
        const auto effect = GetConditionEffect(*condition);
        if (!effect) continue;
        m_ParticleEffects.push_back(effect->Create(&record.Character->object()));
        if (m_CurrentPlayEffectId == Lasting) m_ContinueBuffers.emplace_back(fighter, condition->m_Serial);
    }
    return !m_ParticleEffects.empty();
}

void ConditionEffects::RenewLasting() {
    for (const auto& [fighter, serial] : std::exchange(m_ContinueBuffers, {}))
        if (Condition* condition = FindCondition(*fighter, &Condition::m_Serial, serial))
            condition->m_PlayId = Lasting;
}

std::shared_ptr<const Prefab> ConditionEffects::GetConditionEffect(const Condition& condition) {
    const bool isRaising = condition.Pattern == 1;
    const bool isCure = isRaising && condition.Mode == AbilityMode::StatusAilment &&
                        condition.AilmentType == StatusAilmentType::ShieldControl;
    return BattleResource::Load<Prefab>(fmt::format("Effect/eff07_condition/9999_{}", isCure ? "SE_cure"
                                                                                      : isRaising
                                                                                          ? "cureup"
                                                                                          : "curedwon"));
}

}  // namespace battle
