#include "game/battle/engine/ability/ability_status_builder.h"

#include "game/battle/engine/text_list.h"
#include "game/data/master/master_tables.h"
#include "game/data/user/cards.h"

namespace battle {

namespace {

// The next number of the list, or 0 if the list is too short or the entry isn't a number.
int NextNumber(TextList& list, std::string_view complaint) {
    if (!list.HasNext()) return 0;
    const std::string_view entry = list.Next();
    const std::optional<int> number = ToInt(entry);
    if (!number) Log::Error("{}{}", complaint, entry);
    return number.value_or(0);
}

BattleAttackInfo AttackInfoOf(const MstAbilityEffect& effect, const MstAbilityDetail& detail,
                              const AbilityList& strength, const AttackRange& range) {
    return {static_cast<WeaponType>(detail.attribute),
            static_cast<float>(strength.value),
            effect.hit_count,
            range,
            static_cast<float>(strength.hit_percentage),
            static_cast<float>(effect.critical_percentage)};
}

}  // namespace

std::optional<AbilityStatus> AbilityStatusBuilder::Create(int abilityId,
                                                          std::span<const AbilityList> values) {
    const MstAbility* ability = Accessor::Load(MstData.mst_ability, abilityId);
    const MstAbilityDetail* detail =
        ability ? Accessor::Load(MstData.mst_ability_detail, ability->mst_ability_detail_id) : nullptr;
    if (!detail) return {};
    Log::Info(
        "【 アビリティ設定 】ID : {} : mstCardAbility.MstAbilityEffectIds : {} : mstCardAbility.EffectTiming : {} : "
        "mstCardAbility.MstTargetIds : {} : mstCardAbility.MstConditionIds : {}",
        abilityId, ability->mst_ability_effect_ids, ability->effect_timing, ability->mst_target_ids,
        ability->mst_condition_ids);

    AbilityStatus status{abilityId, detail->animation_id, {}};
    TextList effects(ability->mst_ability_effect_ids);
    TextList timings(ability->effect_timing);
    TextList targets(ability->mst_target_ids);
    TextList conditions(ability->mst_condition_ids);
    status.m_Params.reserve(values.size());
    while (effects.HasNext()) {
        const int timing = NextNumber(timings, "エフェクトタイミングのパースに失敗 : ");
        const int targetId = NextNumber(targets, "攻撃対象IDのパースに失敗 : ");
        const int conditionId = NextNumber(conditions, "発動条件IDのパースに失敗 : ");
        const int effectId = NextNumber(effects, "アビリティ効果IDのパースに失敗 : ");
        const MstAttackTarget* target = Accessor::Load(MstData.mst_attack_target, targetId);
        const MstAbilityCondition* condition = Accessor::Load(MstData.mst_ability_condition, conditionId);
        const MstAbilityEffect* effect = Accessor::Load(MstData.mst_ability_effect, effectId);
        if (!target || !condition || !effect) return {};

        const auto known = std::ranges::find(values, effectId, &AbilityList::mst_ability_effect_id);
        const AbilityList strength = known == values.end() ? AbilityList() : *known;
        const AttackRange range(*target);

        AbilityParam param;
        param.m_ActionMode = static_cast<AbilityMode>(effect->mode);
        param.m_EffectTiming = timing;
        param.m_AbilityWakeUpInfo.m_WakeUpType = static_cast<AbilityWakeUpInfo::WakeUpType>(condition->type);
        param.m_AbilityWakeUpInfo.m_WakeUpRatio = static_cast<float>(condition->value);
        param.m_AbilityWakeUpInfo.m_WakeUpPattern = condition->pattern;
        switch (param.m_ActionMode) {
            case AbilityMode::Attack:
                param.m_AttackInfo = AttackInfoOf(*effect, *detail, strength, range);
                param.m_AttackInfo.m_IsDefenseIgnore = effect->GuardBreakFlg();
                param.m_BufferType = static_cast<BufferType>(effect->type);
                break;
            case AbilityMode::Recovery:
                param.m_AttackInfo = AttackInfoOf(*effect, *detail, strength, range);
                param.m_AttackInfo.m_IsRecovery = true;
                break;
            case AbilityMode::Buffer:
            case AbilityMode::StatusAilment:
                param.m_Condition =
                    Condition(*effect, static_cast<float>(strength.value), timing, range, condition->type);
                break;
            default: Log::Error("アビリティパラムがnullです"); continue;
        }
        status.m_Params.push_back(param);
    }
    return status;
}

}  // namespace battle
