#include "game/ui/frame/effect_control.h"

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
constexpr float shortestGap = 0.01f;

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
    plan_ = MakePlan();
    plan_.fades.push_back({{this, [this](float alpha) { SetAlpha(plan_.images, alpha); }}, plan_.times.fade});
    for (const Fade& fade : plan_.fades) fade.show(0);
    const auto fold = [this](const Group& group) {
        for (const Ref<Object>& part : group)
            if (part) part->SetScale(_startScale);
    };
    fold(plan_.first);
    for (const auto& [key, group] : plan_.groups) fold(group);
}

void EffectControl::Update() {
    if (plan_.pinned) plan_.pinned->SetAnchoredPosition({});
    if (std::exchange(request.isWaiting, false)) setActionStart();
}

// Each step follows the newest request: an entry that is overtaken by an exit unfolds nothing more.
Routine EffectControl::setActionStart() {
    const Times times = plan_.times;
    if (const float wait = request.delay + times.beforeFade; wait > 0) co_await Seconds(wait);
    for (const Fade& fade : plan_.fades)
        Tween::Value(object(), request.open ? 0 : 1, request.open ? 1 : 0, fade.seconds, fade.show);
    co_await Seconds(times.afterFade);
    Move(plan_.first);
    for (const int key : setActionShuffle()) {
        co_await Seconds(Random::Shared().Range(shortestGap, times.longestGap));
        Move(plan_.groups.at(key));
    }
    plan_.pinned = nullptr;
    request.end();
}

std::vector<int> EffectControl::setActionShuffle() const {
    std::vector<int> keys;
    for (const auto& [key, group] : plan_.groups)
        if (key != _actionListKey) keys.push_back(key);
    for (int left = static_cast<int>(keys.size()); left > 1; left--)
        std::swap(keys[left - 1], keys[Random::Shared().Range(0, left)]);
    if (plan_.groups.contains(_actionListKey)) keys.push_back(_actionListKey);
    return keys;
}

void EffectControl::Move(const Group& group) const {
    for (const Ref<Object>& part : group)
        if (part) Tween::Scale(*part, request.open ? unfolded : folded, _time).With(_easeType);
}
