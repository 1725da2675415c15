// Base of a component of which a scene holds one: looked up, and never made, by `Instance()`. Another one destroys itself.
#pragma once

#include "engine/base/log.h"
#include "engine/scene/game.h"

template <class T>
class SingletonComponent : public Component {
  public:
    // The first live one among the loaded objects, or none.
    static T* Instance() {
        if (!instance_) instance_ = Game::Current().Find<T>();
        if (!instance_) Log::Error("there is no {}", T::Type().name);
        return instance_.Get();
    }

    void Awake() override {
        if (Instance() != this) Destroy();
    }

  private:
    static inline Ref<T> instance_;
};
