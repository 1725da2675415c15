#include "game/ui/touch/flick_area.h"

#include "engine/scene/game.h"

void FlickArea::OnDragBegin(const Pointer& pointer) {
    _beginTime = Game::Current().RealTime();
    _beginX = pointer.In(object()).x;
}

void FlickArea::OnDragEnd(const Pointer& pointer) {
    if (Game::Current().RealTime() - _beginTime >= FLICK_TIME) return;
    const float way = pointer.In(object()).x - _beginX;
    if (way < -FLICK_DISTANCE) onFlickLeft();
    if (way > FLICK_DISTANCE) onFlickRight();
}
