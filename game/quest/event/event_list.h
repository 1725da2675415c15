// The events on offer as the list shows them: which rows belong to one event, in which order events stand, and how long
// they last. Events for one player and for several look the same from here.
#pragma once

#include <optional>
#include <variant>

#include "engine/base/date_time.h"
#include "game/api/endpoints/events.h"
#include "game/assets/resource_manager.h"

struct EventPicture {
    ResourceManager::ResourceType kind = ResourceManager::Unknown;
    std::string name;
};

// One difficulty of an event.
struct EventRow {
    using Single = ResponseQuestEventList::EventDifficultyQuestData;
    using Multi = ResponseQuestEventList::MultiQuestData;

    explicit EventRow(const Single& row);
    explicit EventRow(const Multi& row);

    std::variant<Single, Multi> data;
    std::string name;
    int difficulty, ap;
    std::optional<DateTime> end;  // none when the server's text is no date: such a row never ends
    EventPicture banner, title, boss;
};

// How the names of its rows all begin: "夏まつり" is the event of "夏まつり・昼" and "夏まつり・夜".
std::string EventName(const std::vector<EventRow>& rows);

struct ListedEvent {
    enum EVENT_TYPE { MAP, DIFFICULTY, MULTI };  // no reply has events with a map

    using Key = std::pair<EVENT_TYPE, int>;  // with its id

    Key key;
    std::vector<EventRow> rows;  // in the order of the reply, one for each difficulty, never none

    std::vector<EventRow> OpenRows(DateTime now) const;  // the easiest first
    // Of the rows that are open; `now` when none is, and none when only those without an end are.
    std::optional<DateTime> LastEnd(DateTime now) const;
};

// By `sort`, then events for one player first. An event whose rows differ in `sort` stands at each of these places.
std::vector<ListedEvent> ListEvents(const ResponseQuestEventList& reply);
