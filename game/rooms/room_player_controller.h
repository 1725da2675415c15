// A member's state as an object of the room.
#pragma once

#include <map>

#include "game/rooms/room_object.h"

class RoomPlayerController : public RoomObject {
    FIELDS(RoomPlayerController, RoomObject, )

    int _userId = 0, _userLevel = 0, _leaderId = 0;
    std::string _userName, _deckData;
    std::map<int, std::map<int, int>> _totalDamageDictionary;

    void WriteState(RoomStream& stream) override {}
    void ReadState(RoomStream& stream) override {}
};
