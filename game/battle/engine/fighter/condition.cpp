#include "game/battle/engine/fighter/condition.h"

#include "engine/base/log.h"
#include "game/data/amount.h"
#include "game/data/master/abilities.h"

namespace battle {

Condition::Condition(const ::MstAbilityEffect& effect, float value, int playId, const AttackRange& range,
                     int wakeUpType)
    : Mode(static_cast<AbilityMode>(effect.mode)),
      AilmentType(static_cast<StatusAilmentType>(effect.status_ailment)),
      BuffType(static_cast<BufferType>(effect.type)),
      Value(RoundUp(value)),
      Pattern(effect.pattern),
      MstAbilityEffect(&effect),
      m_TriggerType(static_cast<StatusAilmentTriggerType>(effect.decrease_timing)),
      m_AttackRange(range),
      m_Turn(std::max(effect.turn, 0)),
      m_PlayId(playId),
      m_WakeUpType(wakeUpType) {
    constexpr int shieldControlPlayId = 4;
    if (Mode == AbilityMode::StatusAilment && AilmentType == StatusAilmentType::ShieldControl)
        m_PlayId = shieldControlPlayId;
    Log::Info(
        " 【 バフ / 状態異常の生成 】 ID : {} MODE : {} TYPE : {} STATUS_AILMENT : {} PATTERN : {} VALUE : {} TURN : {}",
        effect.mst_ability_effect_id, effect.mode, effect.type, effect.status_ailment, Pattern, Value,
        m_Turn);
}

bool Condition::DecreaseTurn() {
    if (m_WakeUpType == 0) return false;
    m_Turn--;
    Log::Info("【バフ / 状態異常 残りターン : {}", m_Turn);
    return m_Turn < 1;
}

int ConditionList::FreeId() const {
    int id = 0;
    for (const Entry& entry : entries_)
        if (entry.id == id) id++;
    return id;
}

void ConditionList::Add(int id, const Condition& condition) {
    const auto place = std::ranges::lower_bound(entries_, id, {}, &Entry::id);
    entries_.insert(place, {id, condition});
    kinds_ |= BitOf(condition.BuffType);
}

void ConditionList::Remove(int id) {
    std::erase_if(entries_, [id](const Entry& entry) { return entry.id == id; });
    kinds_ = 0;
    for (const Entry& entry : entries_) kinds_ |= BitOf(entry.condition.BuffType);
}

const Condition* ConditionList::Find(int id) const {
    const auto found = std::ranges::find(entries_, id, &Entry::id);
    return found == entries_.end() ? nullptr : &found->condition;
}

}  // namespace battle
