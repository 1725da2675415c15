// All the damage that a member, or a whole room, has dealt to each enemy. It travels as totals, so a message that is
// lost or repeated changes nothing. Sums stop short of overflowing, whatever a member claims.
#pragma once

#include <map>
#include <string>
#include <string_view>

// By wave, then by target; both count from 1.
struct DamageTable : std::map<int, std::map<int, int>> {
    static constexpr int MostWaves = 99, MostTargets = 99;

    void Add(int wave, int target, int damage);
    void Add(const DamageTable& other, int least);  // each of its totals counts as that much at least
    int Sum() const;

    std::string TotalDamageString() const;  // "wave,target,damage:wave,target,damage"
    void Read(std::string_view text);       // replaces the totals that it names; skips what is senseless
};
