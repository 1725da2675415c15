// Nodes of an attack that mark the moment at which the camera has left the attacker's line. They act each time that the
// clip switches them on.
#pragma once

#include "game/battle/stage/battle_wait_scene.h"

namespace battle {

// Those who wait are hidden, and the defenders move to where the blow will land.
class BattleTimingLocator : public Component {
    FIELDS(BattleTimingLocator, Component, )

    Ref<BattleWaitScene> m_BattleWait;
    Ref<BattleScene> m_DefenseScene;

    void StartAllBack();
    void OnEnable() override { StartAllBack(); }
};

// The shot rises by the boss's height while its "Scene" sinks by as much, in the frames that the weapon's attack takes.
class BattleBossOffsetLocator : public Component {
    FIELDS(BattleBossOffsetLocator, Component, )

    void SetOffsetTarget(Object& character, Object* scene, BattleCharacterStatus* attacker,
                         const BattleCharacterStatus& boss);
    void OnStartOffset();
    void OnEnable() override { OnStartOffset(); }

  private:
    Ref<Object> m_TargetChara, m_SceneObject;
    Vec3 m_Position;
    int m_Frame = 0;
};

}  // namespace battle
