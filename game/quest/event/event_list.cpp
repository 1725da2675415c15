#include "game/quest/event/event_list.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>

#include "engine/base/text.h"

EventRow::EventRow(const Single& row)
    : data(row),
      name(row.name),
      difficulty(row.difficulty),
      ap(row.ap),
      end(DateTime::Parse(row.end_datetime)),
      banner{ResourceManager::EventQuestBanner, row.banner_image},
      title{ResourceManager::EventQuestTitle, row.title_image},
      boss{ResourceManager::EventQuestStand, row.boss_image} {}

EventRow::EventRow(const Multi& row)
    : data(row),
      name(row.name),
      difficulty(row.difficulty),
      ap(row.ap),
      end(DateTime::Parse(row.end_datetime)),
      banner{ResourceManager::MultiQuestBanner, fmt::format("multi_{:03}_l", row.mst_multi_quest_id)},
      title{ResourceManager::MultiQuestTitle, fmt::format("multi_{:03}_title", row.mst_multi_quest_id)},
      boss{ResourceManager::MultiQuestEnemyStand, fmt::format("multi_{:03}_std", row.mst_multi_quest_id)} {}

std::string EventName(const std::vector<EventRow>& rows) {
    std::u32string beginning = ToCharacters(rows.front().name);
    for (const EventRow& row : rows)
        beginning.erase(std::ranges::mismatch(beginning, ToCharacters(row.name)).in1, beginning.end());
    beginning.erase(beginning.find_last_not_of(U"・ 　") + 1);
    return beginning.empty() ? rows.front().name : FromCharacters(beginning);
}

std::vector<EventRow> ListedEvent::OpenRows(DateTime now) const {
    std::vector<EventRow> open = rows;
    std::erase_if(open, [now](const EventRow& row) { return row.end && *row.end < now; });
    std::ranges::sort(open, {}, &EventRow::difficulty);
    return open;
}

std::optional<DateTime> ListedEvent::LastEnd(DateTime now) const {
    const std::vector<EventRow> open = OpenRows(now);
    return open.empty() ? now : std::ranges::max(open, {}, &EventRow::end).end;
}

std::vector<ListedEvent> ListEvents(const ResponseQuestEventList& reply) {
    using Key = ListedEvent::Key;
    std::map<Key, std::vector<EventRow>> rowsOf;
    std::map<int, std::vector<Key>> groups;
    const auto enter = [&](Key event, const auto& row) {
        if (auto& rows = rowsOf[event]; std::ranges::count(rows, row.difficulty, &EventRow::difficulty) == 0)
            rows.emplace_back(row);
        if (auto& group = groups[row.sort]; std::ranges::count(group, event) == 0) group.push_back(event);
    };
    for (const auto& row : reply.event_difficulty_quest_list)
        enter({ListedEvent::DIFFICULTY, row.mst_event_difficulty_quest_id}, row);
    for (const auto& row : reply.multi_quest_list) enter({ListedEvent::MULTI, row.mst_multi_quest_id}, row);

    std::vector<ListedEvent> events;
    for (const auto& [sort, group] : groups)
        for (const Key& event : group) events.push_back({event, rowsOf[event]});
    return events;
}
