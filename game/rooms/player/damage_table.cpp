#include "game/rooms/player/damage_table.h"

#include <fmt/format.h>

#include "engine/base/text.h"
#include "game/data/amount.h"
#include "game/rooms/player/battle_log_entry.h"

void DamageTable::Add(int wave, int target, int damage) {
    int& total = (*this)[wave][target];
    total = Limit(total + Limit(damage));
}

void DamageTable::Add(const DamageTable& other, int least) {
    for (const auto& [wave, targets] : other)
        for (const auto& [target, damage] : targets) Add(wave, target, std::max(damage, least));
}

int DamageTable::Sum() const {
    int sum = 0;
    for (const auto& [wave, targets] : *this)
        for (const auto& [target, damage] : targets) sum = Limit(sum + damage);
    return sum;
}

std::string DamageTable::TotalDamageString() const {
    std::string text;
    for (const auto& [wave, targets] : *this)
        for (const auto& [target, damage] : targets)
            text += fmt::format("{}{},{},{}", text.empty() ? "" : ":", wave, target, damage);
    return text;
}

void DamageTable::Read(std::string_view text) {
    for (const std::string& piece : Split(text, BattleLogEntry::SEPARATOR_INDEX)) {
        const std::vector<int> fields = EntryFields(piece);
        if (fields.size() < 3) continue;
        const int wave = fields[0], target = fields[1];
        if (wave >= 1 && wave <= MostWaves && target >= 1 && target <= MostTargets)
            (*this)[wave][target] = Limit(fields[2]);
    }
}
