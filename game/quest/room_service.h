// What the quest screens ask of the rooms in which players fight together. Who keeps the rooms fills these in as its
// own; until then they are empty, and nothing happens.
#pragma once

#include "engine/scene/callback.h"
#include "game/api/endpoints/events.h"

class Object;

struct RoomService {
    static inline Callback<> Disconnect;
    static inline Callback<> CloseAndHideRoom;  // nobody joins any more, and no lobby lists it
    // Fills a new detail panel, whose start makes a room in that lobby.
    static inline Callback<Object&, const ResponseQuestEventList::MultiQuestData&, int> setMultiQuestDetail;

    // `threshold` of a hundred buckets of players share a lobby; it is at least 1.
    static int MyHostLobbyId(int userId, int threshold) { return userId % 100 / threshold; }
};
