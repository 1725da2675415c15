// Plays a particle effect in its object's space, from the start each time it is shown.
//
//     "ParticleSystem": { "effect": { "sprays": [ ... ] } }     or the effect's path
#pragma once

#include "engine/anim/particle_effect.h"
#include "engine/draw/drawable.h"
#include "engine/draw/shared.h"

class ParticleSystem : public Drawable {
  public:
    FIELDS(ParticleSystem, Drawable,
        (Shared<ParticleEffect>, effect)
        (float, speed, 1)  // 0: frozen
        (int, seed))  // 0: random each time; otherwise the effect always looks the same, as grass must

    void OnEnable() override { Play(); }
    void Animate() override;
    void Draw(Painter& painter) override;

    void Play();
    bool IsPlaying() const { return effect && time_ < effect->Length(); }

  private:
    float time_ = 0;
    uint32_t seed_ = 0;
    int64_t begunInFrame_ = -1;
};
