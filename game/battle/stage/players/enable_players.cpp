#include "game/battle/stage/players/enable_players.h"

#include "engine/anim/sprite_animation.h"

namespace battle {

void EffectEnableEmitter::OnEnable() {
    if (effectName.empty() || (m_OneShot && m_IsPlay)) return;
    Play();
    m_IsPlay = true;
}

void EffectEnableEmitter::OnDisable() {
    if (m_DisableStop) StopRoot();
}

void SpriteAnimEnableDrawer::OnEnable() {
    Object* started = m_Param ? OnStartSprite(*m_Param) : nullptr;
    if (!started) return;
    if (auto* animation = started->GetInChildren<SpriteAnimation>()) animation->destroyAtEnd = true;
    std::erase_if(started_, [](const Ref<Object>& earlier) { return !earlier; });
    started_.push_back(started);
}

void SpriteAnimEnableDrawer::Stop() {
    for (const Ref<Object>& started : started_)
        if (started) started->Destroy();
}

}  // namespace battle
