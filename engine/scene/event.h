// Something that others may want to hear of: listeners run in the order in which they came, those that a template
// bound first. A listener belongs to a component or an object and is dropped in silence with it.
#pragma once

#include <functional>
#include <vector>

#include "engine/scene/component.h"

// The bindings of a template: "Component.Action", "Component.Action(3)" or "Path/To/Object:Component.Action".
class EventBindings {
  public:
    static const CustomType field;  // in template_reader.cpp

  protected:
    friend struct EventBindingsAccess;
    struct Binding {
        Ref<Component> target;
        const Action* action;
        ActionValue value;  // handed over in place of the event's own
    };
    std::vector<Binding> bindings_;
};

template <class... Values>
class Event : public EventBindings {
  public:
    using Listener = std::function<void(Values...)>;

    static const TypeInfo& Type() {
        static const TypeInfo info = [] {
            TypeInfo event{"event", Kind::Custom};
            event.copy = [](void* to, const void* from) {
                static_cast<Event*>(to)->bindings_ = static_cast<const Event*>(from)->bindings_;
            };
            event.custom = &field;
            return event;
        }();
        return info;
    }

    // `owner` may be none: then the listener stays until it is removed.
    void Add(Thing* owner, Listener listener) {
        if (listeners_.size() == listeners_.capacity())
            DropDead();  // an event that never happens grows no further
        listeners_.push_back({owner, AnyRef(owner), std::move(listener)});
    }
    void Remove(const Thing* owner) {
        for (Entry& entry : listeners_)
            if (entry.owner == owner) entry.listener = nullptr;
    }
    void Clear() {  // those that a template bound too
        bindings_.clear();
        for (Entry& entry : listeners_) entry.listener = nullptr;
    }
    bool HasListeners() const {
        for (const Entry& entry : listeners_)
            if (entry.IsAlive()) return true;
        return !bindings_.empty();
    }

    void operator()(Values... values) {
        for (size_t i = 0; i < bindings_.size(); i++) {
            const Binding binding = bindings_[i];  // it may go while it runs
            if (!binding.target) continue;
            if constexpr (sizeof...(Values) == 1 && std::is_constructible_v<ActionValue, Values...>) {
                if (binding.value.index() == 0)
                    binding.action->run(*binding.target, ActionValue(values...));
                else
                    binding.action->run(*binding.target, binding.value);
            } else
                binding.action->run(*binding.target, binding.value);
        }
        const size_t count = listeners_.size();  // later ones hear the next time
        running_++;
        for (size_t i = 0; i < count; i++) {
            if (!listeners_[i].IsAlive()) continue;
            const Listener listener = listeners_[i].listener;
            listener(values...);
        }
        running_--;
        DropDead();
    }

  private:
    struct Entry {
        const Thing* owner;  // only to compare
        AnyRef ownerRef;
        Listener listener;
        bool IsAlive() const { return listener && (!owner || ownerRef.Target()); }
    };
    void DropDead() {
        if (!running_) std::erase_if(listeners_, [](const Entry& entry) { return !entry.IsAlive(); });
    }

    std::vector<Entry> listeners_;
    int running_ = 0;
};
