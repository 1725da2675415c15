#include "game/rooms/room_player_controller.h"

#include <algorithm>

#include "engine/scene/game.h"

bool RoomPlayerController::SpendNotice() {
    const double now = Game::Current().RealTime();
    const double until = std::max(spentUntil_, now) + 1 / NoticesPerSecond;
    if (until > now + NoticesAtOnce / NoticesPerSecond) return false;
    spentUntil_ = until;
    return true;
}
