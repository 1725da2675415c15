// A gauge does not jump to the new experience: the gain is cut into legs, one up to each level that is reached and a
// last one to where it ends. An ExpGauge plays them.
#pragma once

#include <vector>

struct Card;

namespace result {

struct LevelUpInfo {
    int m_StartExp = 0, m_GoalExp = 0;  // counted from the start of the level
    int m_MaxExp = 1;                   // the level's span, where the gauge is full
    int m_Level = 0;                    // what the player has when the leg is over

    float Start() const { return static_cast<float>(m_StartExp) / static_cast<float>(m_MaxExp); }
    float Goal() const { return static_cast<float>(m_GoalExp) / static_cast<float>(m_MaxExp); }
    bool EndsFull() const { return m_GoalExp >= m_MaxExp; }
    bool operator==(const LevelUpInfo&) const = default;
};

// From the level and the total experience before the quest. A card's legs end at its limit, as its limit breaks have
// raised it, the player's one level below his, and both where the design's table does.
std::vector<LevelUpInfo> PlayerLegs(int level, int expBefore, int expAfter);
std::vector<LevelUpInfo> CardLegs(const Card& card, int level, int expBefore, double gain);

}  // namespace result
