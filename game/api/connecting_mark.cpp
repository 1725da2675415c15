#include "game/api/connecting_mark.h"

#include <algorithm>

#include "engine/scene/game.h"

namespace {

constexpr double showsAfter = 0.4;  // seconds of real time: a paused battle sends requests too
constexpr double appearsIn = 0.2;
constexpr double degreesASecond = 270;

}  // namespace

void ConnectingMark::Awake() {
    begin_ = Game::Current().RealTime();
    mark->color.a = 0;
}

void ConnectingMark::Update() {
    const double age = Game::Current().RealTime() - begin_;
    mark->color.a = static_cast<float>(std::clamp((age - showsAfter) / appearsIn, 0.0, 1.0));
    mark->object().SetRotation(Quat::AngleAxis(static_cast<float>(-degreesASecond * age), {0, 0, 1}));
}
