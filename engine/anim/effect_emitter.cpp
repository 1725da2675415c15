#include "engine/anim/effect_emitter.h"

#include "engine/anim/particle_system.h"
#include "engine/base/log.h"
#include "engine/scene/template.h"

void EffectEmitter::Play() {
    constexpr int deepestNesting = 4;  // an effect may start others, even itself, as it is created
    static int nesting = 0;
    if (nesting == deepestNesting) return Log::Error("{}: effects nest too deep", effectName);
    nesting++;
    Object* effect = Templates::Create(effectName, &object());
    nesting--;
    if (!effect) return;
    effect->SetParent(nullptr);
    for (Drawable* drawable : effect->GetAllInChildren<Drawable>()) {
        drawable->object().layer = object().layer;
        drawable->sortingOrder += sortingOrder;
    }
    float length = 0;
    for (const ParticleSystem* system : effect->GetAllInChildren<ParticleSystem>())
        if (system->effect) length = std::max(length, system->effect->Length() / system->speed);
    if (std::isfinite(length)) effect->Destroy(length);
    std::erase_if(playing_, [](const Ref<Object>& begun) { return !begun; });
    playing_.push_back(effect);
}

void EffectEmitter::StopRoot() {
    for (const Ref<Object>& effect : std::exchange(playing_, {}))
        if (effect) effect->Destroy();
}
