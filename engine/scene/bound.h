// A callback that goes with its owner: once that is destroyed, calls do nothing.
#pragma once

#include <functional>

#include "engine/scene/ref.h"

// Without an owner the callback is always called.
template <class... Values>
std::function<void(Values...)> Bound(Thing* owner, std::function<void(Values...)> callback) {
    if (!owner || !callback) return callback;
    return [owner = AnyRef(owner), callback = std::move(callback)](Values... values) {
        if (owner.Target()) callback(std::forward<Values>(values)...);
    };
}
