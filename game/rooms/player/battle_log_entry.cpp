#include "game/rooms/player/battle_log_entry.h"

#include <fmt/format.h>

#include "engine/base/text.h"

std::string BattleLogEntry::Text() const {
    const std::string head = fmt::format("{},{},{},{}", number, type, wave, target);
    return HasEffect() ? fmt::format("{},{},{},{},{}", head, effectId, value, playId, wakeUpType)
                       : fmt::format("{},{}", head, value);
}

std::optional<BattleLogEntry> BattleLogEntry::Parse(std::string_view text) {
    const std::vector<int> fields = EntryFields(text);
    if (fields.size() < 5) return {};
    BattleLogEntry entry{fields[0], fields[1], fields[2], fields[3], 0, fields[4]};
    if (!entry.HasEffect()) return entry;
    if (fields.size() < 8) return {};
    entry.effectId = fields[4];
    entry.value = fields[5];
    entry.playId = fields[6];
    entry.wakeUpType = fields[7];
    return entry;
}

std::vector<int> EntryFields(std::string_view text) {
    std::vector<int> fields;
    for (const std::string& field : Split(text, BattleLogEntry::SEPARATOR_VALUE)) {
        const std::optional<int> number = ToInt(field);
        if (!number) return {};
        fields.push_back(*number);
    }
    return fields;
}
