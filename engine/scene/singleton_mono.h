// Base of a persistent manager: a component of which one live instance exists, reached from any scene through
// `Instance()`. The first access finds it among the loaded objects or makes it, from the template that the class names:
//
//     class OptionManager : public SingletonMono<OptionManager> {
//         FIELDS(OptionManager, SingletonMono<OptionManager>, ...)
//         static constexpr PrefabAttribute prefab{"Option/Prefabs/OptionManager", true};
//
// Without a `prefab` it stands on an empty object of the class's name, which goes with its scene unless the manager
// keeps it. A manager that overrides Awake calls this one's first; it drops a second instance.
#pragma once

#include "engine/scene/game.h"

struct PrefabAttribute {
    std::string_view Path;
    bool Persistent;  // survives scene changes
};

// The first live component of the type; others lose their whole objects.
Component* FindSingleton(const TypeInfo& type);
Component* MakeSingleton(const TypeInfo& type, const PrefabAttribute* prefab);

template <class T>
class SingletonMono : public Component {
  public:
    // None only when its template cannot be built.
    static T* Instance() {
        if (T* known = instance_.Get()) return known;
        Component* found = FindSingleton(T::Type());
        if constexpr (requires { T::prefab; }) {
            if (!found) found = MakeSingleton(T::Type(), &T::prefab);
        } else if (!found)
            found = MakeSingleton(T::Type(), nullptr);
        instance_ = static_cast<T*>(found);
        return instance_.Get();
    }
    // For those who have nothing to say to a manager that nobody has needed yet.
    static T* Existing() { return static_cast<T*>(instance_ ? instance_.Get() : FindSingleton(T::Type())); }

    void Awake() override {
        if (Game::Current().FindAll<T>().size() > 1) Destroy();
    }

  private:
    static inline Ref<T> instance_;
};
