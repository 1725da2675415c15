// Plays an effect by name where its object stands. The effect is a template with particle systems; it is a root of its own,
// so it plays on when the emitter is hidden. It goes when it has played out, or with the emitter.
#pragma once

#include "engine/scene/object.h"

class EffectEmitter : public Component {
  public:
    FIELDS(EffectEmitter, Component,
        (std::string, effectName)  // the template's path
        (int, sortingOrder, 10000))

    void OnDestroy() override { StopRoot(); }

    void Play();
    void StopRoot();  // ends all that this emitter has begun

  private:
    std::vector<Ref<Object>> playing_;
};
