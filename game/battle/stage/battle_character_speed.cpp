// How fast the clips and particles of a model play.
#include "engine/anim/animator.h"
#include "engine/anim/particle_system.h"
#include "game/battle/stage/battle_character.h"
#include "game/battle/stage/nodes/node_path.h"

namespace battle {

namespace {

// Calls `use` with the player and each speed that it has.
void ForClipSpeeds(const Object& node, auto use) {
    if (auto* animator = node.Get<Animator>())
        for (const auto& state : animator->States()) use(*animator, state->speed);
}
void ForParticleSpeeds(const Object& node, auto use) {
    if (auto* particles = node.Get<ParticleSystem>()) use(*particles, particles->speed);
}

}  // namespace

void BattleCharacter::SetAnimeSpeed(float speed, int range) {
    const bool ofBackground = !(range & NoneBackground), ofClips = !(range & NoneCharacter),
               ofParticles = !(range & NoneEffect);
    if (ofBackground) m_BackgroundSpeed = speed;
    if (ofClips) m_CharacterSpeed = speed;
    if (ofParticles) m_ParticleSpeed = speed;

    BattleCharacter* background = Background();
    if (background && ofBackground) background->SetAnimeSpeed(speed, AllTarget);
    const auto set = [speed](Component&, float& own) { own = speed; };
    TraverseNode::Traverse(object(), [&](Object& node) {
        if (background && &node == &background->object()) return false;
        if (ofClips) ForClipSpeeds(node, set);
        if (ofParticles) ForParticleSpeeds(node, set);
        BattleCharacter* nested = &node == &object() ? nullptr : node.Get<BattleCharacter>();
        if (nested && ofClips) {
            if (ofParticles) m_ChildrenParticleSpeed = speed;
            m_ChildrenCharacterSpeed = speed;
            nested->SetAnimeSpeed(speed, range);
        }
        return !nested;
    });
}

void BattleCharacter::PauseAnime() {
    if (IsPause()) return;
    m_AnimePauseList.emplace();
    const auto save = [this](Component& player, float& speed) {
        m_AnimePauseList->push_back({&player, &speed, speed});
    };
    TraverseNode::TraverseAll(object(), [&](Object& node) {
        ForClipSpeeds(node, save);
        ForParticleSpeeds(node, save);
        if (auto* model = node.Get<BattleCharacter>())
            for (float* speed : {&model->m_BackgroundSpeed, &model->m_CharacterSpeed, &model->m_ParticleSpeed,
                                 &model->m_ChildrenCharacterSpeed, &model->m_ChildrenParticleSpeed})
                save(*model, *speed);
    });
    SetAnimeSpeed(0, AllTarget);
}

void BattleCharacter::ResumeAnime() {
    if (!IsPause()) return;
    SetAnimeSpeed(1, AllTarget);  // for what was built meanwhile
    for (const AnimePauseParam& saved : *m_AnimePauseList)
        if (saved.Player) *saved.Place = saved.Speed;
    m_AnimePauseList.reset();
}

void BattleCharacter::ATempoAnime() {
    if (IsPause())
        ResumeAnime();
    else
        SetAnimeSpeed(1, AllTarget);
}

}  // namespace battle
