// Who waits for an answer. Once a named component is gone, the answer is dropped in silence; nobody named stands for
// somebody who always listens.
#pragma once

#include "engine/scene/component.h"

class Listener {
  public:
    Listener() = default;
    Listener(Component* component) : named_(component), component_(component) {}

    bool IsThere() const { return !named_ || component_; }

  private:
    bool named_ = false;
    Ref<Component> component_;
};
