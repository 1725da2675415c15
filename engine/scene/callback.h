// A call that is kept for later, and made only while its owner lives. Whatever stores a call takes one of these, so that
// nobody can hand over a lambda with captures without saying whose they are:
//
//     Tween::Scale(frame, {1, 1, 1}, 0.35f).Then({this, [this] { Opened(); }});
#pragma once

#include <functional>
#include <type_traits>

#include "engine/scene/ref.h"

// In the place of an owner: what the lambda holds outlives the call, such as a test's own variables.
constexpr Thing* noOwner = nullptr;

template <class... Values>
class Callback {
  public:
    Callback() = default;
    Callback(Thing* owner, std::function<void(Values...)> call)
        : owner_(owner), owned_(owner), call_(std::move(call)) {}
    // What captures nothing needs no owner.
    template <class Call>
        requires std::is_empty_v<Call> && std::is_invocable_v<Call, Values...>
    Callback(Call call) : call_(call) {}

    // False when there is nothing to call, or nobody left to call it for.
    explicit operator bool() const { return call_ && (!owned_ || owner_.Target()); }
    bool BelongsTo(const Thing* owner) const { return owner_.Target() == owner; }

    // Does nothing when false. The call may replace or destroy this callback.
    void operator()(Values... values) const {
        if (!*this) return;
        const auto call = call_;
        call(std::forward<Values>(values)...);
    }
    // Forgets the call, then makes it.
    void Once(Values... values) { std::exchange(*this, {})(std::forward<Values>(values)...); }

  private:
    AnyRef owner_;
    bool owned_ = false;
    std::function<void(Values...)> call_;
};
