// Base of what every member of a room has a copy of. `RoomNetworkManager` makes the own ones and the copies, keeps them
// through changes of scene, also after their owner has left, and destroys them when the connection ends.
#pragma once

#include "engine/scene/component.h"
#include "game/rooms/service/room_stream.h"

class RoomObject : public Component {
    FIELDS(RoomObject, Component,
        (int, _ownerId, -1)  // his actor number; both are set before Awake
        (bool, isMine))

    // Ten times a second on the owner's client.
    virtual void WriteState(RoomStream& stream) = 0;
    // On the others, for each state that changed and once a second. What it reads is outside input.
    virtual void ReadState(RoomStream& stream) = 0;
};
