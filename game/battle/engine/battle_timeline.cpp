#include "game/battle/engine/battle_timeline.h"

#include <algorithm>

#include "game/battle/engine/battle_infomation.h"

namespace battle {

namespace {

// By time; at the same time the team before the enemies, and each side in the order of its roster.
bool GoesBefore(const BattleTimeline::TimeTimelineItem& entry,
                const BattleTimeline::TimeTimelineItem& other) {
    if (entry.Time != other.Time) return entry.Time < other.Time;
    if (entry.CharacterIndex > 0)
        return other.CharacterIndex < 1 || other.CharacterIndex > entry.CharacterIndex;
    return other.CharacterIndex < entry.CharacterIndex;
}

// Calls with the timeline index of everyone on the field, the team first.
template <class Each>
void ForFightersOnField(const BattleInfomation& battle, Each each) {
    for (const BattleWaveStatus* side : {battle.m_CurrentTeam, battle.m_CurrentWave})
        for (const BattleCharacterStatus* fighter : side->m_SortieCharacters)
            if (fighter) {
                const int place = side->GetCharacterIndex(fighter) + 1;
                each(side == battle.m_CurrentTeam ? place : -place, fighter->AttackInterval());
            }
}

}  // namespace

BattleTimelineItem BattleTimeline::Head() const {
    if (m_TimelineItems.empty()) return {};
    return m_TimelineItems.front();
}

int BattleTimeline::IntervalOf(int index) const {
    const BattleCharacterStatus* fighter = battle_.FighterOf(index);
    return fighter ? fighter->AttackInterval() : 0;
}

bool BattleTimeline::IsOnField(int index) const {
    const BattleWaveStatus* side = index > 0 ? battle_.m_CurrentTeam : battle_.m_CurrentWave;
    return side->IsSortieCharacter(battle_.FighterOf(index));
}

void BattleTimeline::Insert(const TimeTimelineItem& entry, size_t from) {
    auto place = m_TimelineItems.begin() + static_cast<ptrdiff_t>(from);
    while (place != m_TimelineItems.end() && !GoesBefore(entry, *place)) ++place;
    m_TimelineItems.insert(place, entry);
}

void BattleTimeline::LineUp(int index, int firstTime, int interval) {
    TimeTimelineItem entry;
    entry.CharacterIndex = index;
    entry.Time = firstTime;
    entry.Interval = interval;
    for (int i = 0; i < ActionsAhead; i++, entry.Time += interval) Insert(entry);
}

void BattleTimeline::Setup() {
    m_TimelineItems.clear();
    ForFightersOnField(battle_, [this](int index, int interval) { LineUp(index, interval, interval); });
}

void BattleTimeline::Step(int index) {
    if (m_TimelineItems.empty()) return;
    const TimeTimelineItem head = m_TimelineItems.front();
    m_TimelineItems.erase(m_TimelineItems.begin());
    if (head.IsAbility) return;

    size_t last = m_TimelineItems.size();
    while (last > 0 && m_TimelineItems[last - 1].CharacterIndex != index) last--;
    TimeTimelineItem next = last > 0 ? m_TimelineItems[last - 1] : head;
    next.Time = next.AffterTime();
    next.Interval = IntervalOf(index);
    next.IsAbility = false;
    next.Combo = 0;
    Insert(next, last > 0 ? last - 1 : 0);
}

void BattleTimeline::FirstEntries(std::vector<TimeTimelineItem>& entries) const {
    entries.clear();
    for (const TimeTimelineItem& entry : m_TimelineItems)
        if (!entry.IsAbility && std::ranges::find(entries, entry.CharacterIndex,
                                                  &TimeTimelineItem::CharacterIndex) == entries.end())
            entries.push_back(entry);
}

void BattleTimeline::AjustSpeed() {
    FirstEntries(first_);
    const auto keepsPace = [this](const TimeTimelineItem& entry) {
        return entry.Interval == IntervalOf(entry.CharacterIndex);
    };
    if (std::ranges::all_of(first_, keepsPace)) return;

    m_TimelineItems.swap(old_);
    m_TimelineItems.clear();
    for (const TimeTimelineItem& first : first_) {
        const int interval = IntervalOf(first.CharacterIndex);
        LineUp(first.CharacterIndex, first.BeforeTime() + interval, interval);
    }
    std::erase_if(old_, [](const TimeTimelineItem& entry) { return !entry.IsAbility; });
    m_TimelineItems.insert(m_TimelineItems.begin(), old_.begin(), old_.end());
}

void BattleTimeline::SwapCharacter() {
    const auto left = [this](const TimeTimelineItem& entry) { return !IsOnField(entry.CharacterIndex); };
    if (std::erase_if(m_TimelineItems, left) == 0) return;

    // Who takes a place gets its first action at the time of the seventh entry.
    static constexpr size_t anchor = 6;
    ForFightersOnField(battle_, [this](int index, int interval) {
        if (std::ranges::find(m_TimelineItems, index, &TimeTimelineItem::CharacterIndex) !=
            m_TimelineItems.end())
            return;
        const size_t entries = m_TimelineItems.size();
        LineUp(index, entries == 0 ? interval : m_TimelineItems[std::min(anchor, entries - 1)].Time,
               interval);
    });
}

void BattleTimeline::InsertAbility(int rosterIndex) {
    size_t place = 1;
    while (place < m_TimelineItems.size() && m_TimelineItems[place].IsAbility) place++;
    if (place >= m_TimelineItems.size()) return;
    TimeTimelineItem entry;
    entry.CharacterIndex = rosterIndex + 1;
    entry.IsAbility = true;
    entry.Combo = static_cast<int>(place);
    entry.Time = m_TimelineItems[place].Time;
    m_TimelineItems.insert(m_TimelineItems.begin() + static_cast<ptrdiff_t>(place), entry);
}

void BattleTimeline::InsertAttack(int index, int insertIndex) {
    if (!battle_.FighterOf(index)) return;
    const size_t place = insertIndex < 0 ? 1 : static_cast<size_t>(insertIndex);
    const auto own = std::ranges::find(m_TimelineItems, index, &TimeTimelineItem::CharacterIndex);
    if (m_TimelineItems.begin() + static_cast<ptrdiff_t>(place) >= own) return;
    TimeTimelineItem entry;
    entry.CharacterIndex = index;
    entry.Time = m_TimelineItems[place].Time;
    entry.Interval = IntervalOf(index);
    m_TimelineItems.insert(m_TimelineItems.begin() + static_cast<ptrdiff_t>(place), entry);
}

void BattleTimeline::Remove(int index) {
    std::erase_if(m_TimelineItems,
                  [index](const TimeTimelineItem& entry) { return entry.CharacterIndex == index; });
}

}  // namespace battle
