// What the cells of the design tables may hold, as lists of rules.
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <set>

#include "engine/base/date_time.h"
#include "engine/base/text.h"
#include "pack/tables/table_folder.h"

namespace {

using Names = std::vector<std::string_view>;

// Tables whose rows are told apart by more than their first column.
const std::map<std::string_view, Names> keys{
    {"mst_card_level", {"level", "card_type", "rarity"}},
    {"mst_card_limitbreak", {"limitbreak", "card_type", "rarity"}},
    {"mst_enemy_group", {"mst_enemy_group_id", "level"}},
    {"mst_gacha_setting", {"mst_gacha_id", "section_no"}},
    {"mst_gacha_weight", {"mst_gacha_weight_id", "prize_id", "prize_type"}},
    {"mst_pack", {"mst_pack_id", "present_id", "present_type"}},
    {"mst_quest_setting", {"mst_quest_map_id", "mst_quest_area_id"}},
    {"gacha_option", {"mst_gacha_id", "count"}},
    {"event_quest", {"mst_event_difficulty_quest_id", "difficulty"}},
    {"multi_quest", {"mst_multi_quest_id", "difficulty"}},
};

// A column such as "before_mst_quest_area_id" names rows of the table that it ends with. These say it otherwise.
const std::map<std::string_view, std::string_view> references{
    {"mst_target", "mst_attack_target"},   {"mst_condition", "mst_ability_condition"},
    {"mst_card_scenario", "mst_adv"},      {"mst_quest_area_clear_rank", "mst_quest_clear"},
    {"mst_tov_card_weapon", "mst_weapon"}, {"exchange_target", "mst_item"},
    {"mst_event", "event_quest"},
};

// What the kinds 1, 2, 3 of a reward stand for.
constexpr std::array<std::string_view, 4> rewards{"", "mst_item", "mst_tov_card", "mst_scene_card"};

struct ListRule {
    std::string_view table, column;
    size_t length;                 // at least
    std::string_view sameAs = {};  // and as long as this column of the row
    size_t most = 99;
};
constexpr ListRule lists[] = {
    {"mst_tov_card", "hp", 3},
    {"mst_tov_card", "attack", 3},
    {"mst_tov_card", "defense", 3},
    {"mst_tov_card", "agility", 3},
    {"mst_tov_card", "mst_weapon_ids", 3},
    {"mst_scene_card", "hp", 3},
    {"mst_scene_card", "attack", 3},
    {"mst_scene_card", "defense", 3},
    {"mst_scene_card", "agility", 3},
    {"mst_scene_card", "mst_character_ids", 2},
    {"mst_character", "face_position", 2},
    {"mst_character", "armed_face_position", 2},
    {"mst_quest_area", "area_position", 2},
    {"mst_quest_area", "mst_quest_area_clear_rank_ids", 3},
    {"mst_quest_setting", "mst_enemy_wave_ids", 1},
    {"mst_enemy_wave", "mst_enemy_group_ids", 1},
    {"mst_ability_effect", "value", 3},
    {"mst_ability", "mst_ability_effect_ids", 1},
    {"mst_ability", "mst_condition_ids", 1, "mst_ability_effect_ids"},
    {"mst_ability", "mst_target_ids", 1, "mst_ability_effect_ids"},
    {"mst_ability", "effect_timing", 1, "mst_ability_effect_ids"},
    {"mst_tov_card_evolution_setting", "nums", 1, "mst_item_ids"},
    {"mst_tov_card_evolution_setting", "mst_item_ids", 0, {}, 3},
    {"mst_scene_card_evolution_setting", "nums", 1, "mst_item_ids"},
    {"mst_scene_card_evolution_setting", "mst_item_ids", 0, {}, 3},
    {"event_quest", "mst_enemy_wave_ids", 1},
    {"multi_quest", "mst_enemy_wave_ids", 1},
    {"item_value", "value", 1},
};

// Columns for which the game is made for a few numbers alone.
struct ChoiceRule {
    std::string_view table, column;
    std::vector<int> numbers;
    std::string_view reason;
};
const ChoiceRule choices[] = {
    {"gacha_option", "count", {1, 10}, "a draw has no other buttons"},
    {"mst_gacha_weight", "prize_type", {2, 3}, "a draw gives cards"},
    {"mst_tov_card", "rarity", {1, 2, 3, 4, 5}, "there are no other frames"},
    {"mst_tov_card", "evolution_level", {1, 2, 3}, "a card has no more stages"},
    {"mst_scene_card", "rarity", {1, 2, 3, 4, 5}, "there are no other frames"},
    {"mst_scene_card", "evolution_level", {1, 2, 3}, "a card has no more stages"},
};

Names KeyOf(const TableFile& table) {
    const auto found = keys.find(table.name);
    return found == keys.end() ? Names{table.columns.front()} : found->second;
}

// None for a column that names no rows.
std::string_view TableNamedBy(std::string_view stem) {
    const auto found = references.find(stem);
    return found != references.end() ? found->second : stem.substr(std::min(stem.rfind("mst_"), stem.size()));
}

bool IsPrice(std::string_view column) {
    return column == "num" || column == "item_num" || column == "tov_coin" ||
           column == "mst_item_tov_coin_cost";
}

// A price below 0 would pay whoever buys.
bool MayBeBelowZero(std::string_view column) {
    return column.ends_with("position") || column.starts_with("sort") || column == "direction_type";
}

}  // namespace

Outcome TableFolder::Check() const {
    for (const auto& [name, table] : tables_)
        for (const auto check :
             {&TableFolder::CheckKeys, &TableFolder::CheckNumbers, &TableFolder::CheckDates,
              &TableFolder::CheckChoices, &TableFolder::CheckReferences, &TableFolder::CheckPartners,
              &TableFolder::CheckCards, &TableFolder::CheckExchanges, &TableFolder::CheckCalendar,
              &TableFolder::CheckLists})
            if (Outcome checked = (this->*check)(table); !checked) return checked;
    return {};
}

Outcome TableFolder::CheckKeys(const TableFile& table) const {
    std::set<std::string> seen;
    const Names key = KeyOf(table);
    for (const TableFile::Row& row : table.rows) {
        std::string value;
        for (const std::string_view column : key) {
            const int place = table.Column(column);
            if (place < 0) return Outcome::Failed(fmt::format("{}.csv has no column {}", table.name, column));
            value += (value.empty() ? "" : ", ") + row.cells[place];
        }
        if (!seen.insert(value).second)
            return Outcome::Failed(fmt::format("{}: {} comes twice", table.Place(row, key.front()), value));
    }
    return {};
}

Outcome TableFolder::CheckNumbers(const TableFile& table) const {
    for (size_t i = 0; i < table.columns.size(); i++) {
        const std::string& column = table.columns[i];
        if (MayBeBelowZero(column)) continue;
        for (const TableFile::Row& row : table.rows) {
            if (IsPrice(column) && Trim(row.cells[i]).empty())
                return Outcome::Failed(table.Place(row, column) + ": no price; 0 gives it away");
            for (const std::string& entry : Split(row.cells[i], '|'))
                if (ToNumber(entry).value_or(0) < 0)
                    return Outcome::Failed(
                        fmt::format("{}: {} is below 0", table.Place(row, column), Trim(entry)));
        }
    }
    return {};
}

Outcome TableFolder::CheckDates(const TableFile& table) const {
    for (size_t i = 0; i < table.columns.size(); i++) {
        if (!table.columns[i].ends_with("_datetime")) continue;
        for (const TableFile::Row& row : table.rows)
            if (!row.cells[i].empty() && !DateTime::Parse(row.cells[i]))
                return Outcome::Failed(fmt::format("{}: \"{}\" is no date like 2026-12-31 23:59:59",
                                                   table.Place(row, table.columns[i]), row.cells[i]));
    }
    return {};
}

Outcome TableFolder::CheckChoices(const TableFile& table) const {
    for (const ChoiceRule& rule : choices) {
        if (rule.table != table.name) continue;
        const int column = table.Column(rule.column);
        if (column < 0)
            return Outcome::Failed(fmt::format("{}.csv has no column {}", table.name, rule.column));
        for (const TableFile::Row& row : table.rows)
            if (std::ranges::count(rule.numbers, ToInt(row.cells[column]).value_or(0)) == 0)
                return Outcome::Failed(fmt::format("{}: \"{}\" is none of {}; {}",
                                                   table.Place(row, rule.column), row.cells[column],
                                                   fmt::join(rule.numbers, ", "), rule.reason));
    }
    return {};
}

Outcome TableFolder::CheckReferences(const TableFile& table) const {
    for (size_t i = 1; i < table.columns.size(); i++) {
        const std::string_view column = table.columns[i];
        const size_t ending = column.ends_with("_ids") ? 4 : column.ends_with("_id") ? 3 : 0;
        if (!ending) continue;
        const std::string_view stem = column.substr(0, column.size() - ending);
        std::string_view named = TableNamedBy(stem);
        const int kind = table.Column(stem == "present" ? "present_type"
                                      : stem == "prize" ? "prize_type"
                                                        : "");
        for (const TableFile::Row& row : table.rows) {
            if (kind >= 0) {
                const int type = ToInt(row.cells[kind]).value_or(0);
                if (type < 1 || type > 3)
                    return Outcome::Failed(table.Place(row, table.columns[kind]) + ": no kind of reward");
                named = rewards[type];
            }
            if (named.empty()) continue;
            const TableFile* target = Find(named);
            for (const std::string& id : Split(row.cells[i], '|')) {
                if (id.empty() || id == "0") continue;
                if (!target)
                    return Outcome::Failed(
                        fmt::format("{}: there is no {}.csv", table.Place(row, column), named));
                if (!target->Holds(id))
                    return Outcome::Failed(
                        fmt::format("{}: {}.csv has no row {}", table.Place(row, column), named, id));
            }
        }
    }
    return {};
}

Outcome TableFolder::CheckLists(const TableFile& table) const {
    for (const ListRule& rule : lists) {
        if (rule.table != table.name) continue;
        const int column = table.Column(rule.column);
        const int other = table.Column(rule.sameAs);
        if (column < 0)
            return Outcome::Failed(fmt::format("{}.csv has no column {}", table.name, rule.column));
        for (const TableFile::Row& row : table.rows) {
            const std::vector<std::string> entries = Split(row.cells[column], '|');
            const auto isWord = [](const std::string& entry) { return !entry.empty() && !ToNumber(entry); };
            if (const auto word = std::ranges::find_if(entries, isWord); word != entries.end())
                return Outcome::Failed(
                    fmt::format("{}: \"{}\" is no number", table.Place(row, rule.column), *word));
            const size_t length = entries.size();
            const size_t wanted = other < 0 ? rule.length : Split(row.cells[other], '|').size();
            if (other < 0 ? length < wanted : length != wanted)
                return Outcome::Failed(fmt::format("{}: {} entries where {} belong",
                                                   table.Place(row, rule.column), length, wanted));
            if (length > rule.most)
                return Outcome::Failed(fmt::format("{}: {} entries where {} have room",
                                                   table.Place(row, rule.column), length, rule.most));
        }
    }
    return {};
}
