#include "game/ui/frame/effect_control.h"

#include <algorithm>

#include "engine/base/random.h"
#include "game/ui/frame/flicker.h"

namespace {

// What was asked for last; one for all screens.
struct Request {
    bool isWaiting = false;
    bool open = true;
    float delay = 0;
    Callback<> end;
} request;

constexpr Vec3 folded{1, 0, 1}, unfolded{1, 1, 1};
constexpr float unfoldSeconds = 0.25f;

}  // namespace

void EffectControl::setStart() {
    request.isWaiting = true;
    request.open = true;
}

void EffectControl::setEnd() {
    request.isWaiting = true;
    request.open = false;
}

void EffectControl::setAction(bool isStart, float delay, Callback<> end) {
    isStart ? setStart() : setEnd();
    request.delay = delay;
    request.end = std::move(end);
}

void EffectControl::Awake() {
    request.delay = 0;
    request.end = {};
    AddFade([this](float alpha) { SetAlpha(_fadeImages, alpha); });
}

void EffectControl::AddGroup(std::vector<Ref<Object>> objects) {
    for (const Ref<Object>& object : objects)
        if (object) object->SetScale(folded);
    groups_.push_back([objects = std::move(objects)](bool open) {
        for (const Ref<Object>& object : objects)
            if (object) Tween::Scale(*object, open ? unfolded : folded, unfoldSeconds).With(Ease::InOutQuart);
    });
}

void EffectControl::AddFade(std::function<void(float)> show, float seconds) {
    show(0);
    fades_.push_back({std::move(show), seconds});
}

void EffectControl::Update() {
    if (!request.isWaiting) return;
    request.isWaiting = false;
    Play(request.open, request.delay, request.end);
}

Routine EffectControl::Play(bool open, float delay, Callback<> end) {
    if (delay > 0) co_await Seconds(delay);
    for (const Fade& fade : fades_)
        Tween::Value(object(), open ? 0 : 1, open ? 1 : 0, fade.seconds, {this, fade.show});
    co_await Seconds(0.05);
    for (const size_t group : ShuffledGroups()) {
        co_await Seconds(Random::Shared().Range(0.01f, 0.07f));
        groups_[group](open);
    }
    end();
}

std::vector<size_t> EffectControl::ShuffledGroups() const {
    std::vector<size_t> order;
    for (size_t i = 0; i < groups_.size(); i++)
        if (static_cast<int>(i) != last_) order.push_back(i);
    for (size_t i = order.size(); i > 1; i--)
        std::swap(order[i - 1], order[static_cast<size_t>(Random::Shared().Range(0, static_cast<int>(i)))]);
    if (last_ >= 0 && static_cast<size_t>(last_) < groups_.size())
        order.push_back(static_cast<size_t>(last_));
    return order;
}
