// Nodes below a scene's "Locator" through which its clip changes what the fighters play, and how fast.
#pragma once

#include "engine/scene/routine.h"
#include "game/battle/stage/battle_scene.h"

namespace battle {

// Equips the nodes by their names. For the fighter at "Scene/F" they stand in "Locator/Scene_mat": either "F_anm", or
// any of "F_anm_next", "F_anm_break", "F_anm02" ... Anywhere: "AnimeSpeed...".
void SetupAnimeLocator(BattleScene& scene);

// The node's y is the number of the animation.
class BattleAnimeLocator : public Component {
    FIELDS(BattleAnimeLocator, Component, )

    Ref<BattleScene> m_RootScene;
    Ref<BattleCharacter> m_TargetCharacter;

    void OnChangeAnimation(int anime);
    void Update() override;
};

// Switching the node on starts the animation, in the next frame.
class BattleAnimeSetEnable : public Component {
    FIELDS(BattleAnimeSetEnable, Component, )

    Ref<BattleScene> m_RootScene;
    std::string m_TargetCharacter;  // a path below the scene
    int m_Anime = 0;

    void OnChangeAnimation(int anime);
    void OnEnable() override;

  private:
    Routine ChangeNextFrame();

    Routine request_;
};

// The node's scale along x is the speed.
class BattleSpeedLocator : public Component {
    FIELDS(BattleSpeedLocator, Component,
        (Ref<BattleCharacter>, m_RootCharacter)  // none: the nearest above
        (int, m_ChangeRange))  // BattleCharacter::ChangeableRange

    void OnChangeCharacter(BattleCharacter& other) const {
        other.SetAnimeSpeed(m_AnimationSpeed, m_ChangeRange);
    }
    void Start() override;
    void Update() override;

  private:
    float m_AnimationSpeed = 1;
    int m_OldChangeRange = 0;
};

}  // namespace battle
