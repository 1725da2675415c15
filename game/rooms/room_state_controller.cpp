#include "game/rooms/room_state_controller.h"

void RoomStateController::WriteState(RoomStream& stream) {
    stream = {_isReady, _isStart, _battleSpeed, static_cast<int>(_roomReadyStatus)};
}

void RoomStateController::ReadState(RoomStream& stream) {
    int status = 0;
    stream.Read(_isReady);
    stream.Read(_isStart);
    stream.Read(_battleSpeed);
    if (stream.Read(status)) _roomReadyStatus = static_cast<ROOM_STATUS>(status);
}
