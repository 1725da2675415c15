// Stands on the scene between two actions, in which both sides wait in their slots. Its camera slides back from where
// the last action was; for the next one it hides those who act, and stays to show the others.
#pragma once

#include "game/battle/stage/battle_scene.h"

namespace battle {

struct BattleTimelineItem;

class BattleWaitScene : public Component {
    FIELDS(BattleWaitScene, Component, )

    static constexpr float CAMERA_START_POS = 60;
    static constexpr int CAMERA_MOVE_FRAME_NUM = 10;  // of 30 a second, at any rate

    bool IsPlaying = false;
    std::vector<bool> m_PlayerAlives, m_EnemyAlives;  // by roster, when the scene was built
    Ref<BattleScene> m_Scene;                         // the one on the same object, unless another is set

    using Roster = std::vector<std::unique_ptr<BattleCharacterStatus>>;
    void SetPlayerAlives(const Roster& roster);
    void SetEnemyAlives(const Roster& roster);
    std::span<BattleCharacter::AppendCharacter> GetCharacters() const;
    Object* Camera();  // the child "cam"

    void SetupComebackAnimation(bool isEnemyScene);
    void PlayComeBackAnimation(Callback<> onComplete);  // at once when there is no camera
    void Resume();                                      // all clips begin anew

    // The attacker, the whole other side and the camera; for an ability the whole scene goes.
    void SetActiveCharacters(const BattleCharacterStatus& attacker, const BattleTimelineItem& item,
                             bool isActive);
    void SetActiveBattleWait(int attackerId, bool isEnemy, bool isActive, bool isAbility);
    void DisableAllCharacter();
    void UpdateCharacterActive();  // not called yet: shows those whose record says that they live

    void Awake() override { m_Scene = Get<BattleScene>(); }
    void Start() override { IsPlaying = true; }

  private:
    void SetActiveSides(std::string_view slot, bool isEnemy, bool isActive, bool isAbility);

    Ref<Object> m_Camera;
    Vec3 m_DefaultCameraPosition;
};

}  // namespace battle
