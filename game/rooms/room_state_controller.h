// What the host has decided for the whole room. Screens reach it through `RoomNetworkManager`.
#pragma once

#include "game/rooms/room_object.h"

enum class ROOM_STATUS { NotReady, Ready, Play };

class RoomStateController : public RoomObject {
    FIELDS(RoomStateController, RoomObject,
        (bool, _isReady)
        (bool, _isStart)
        (float, _battleSpeed, 1)
        (ROOM_STATUS, _roomReadyStatus))

    void WriteState(RoomStream& stream) override;
    void ReadState(RoomStream& stream) override;
};
