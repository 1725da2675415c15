// Builds and plays the scenes of one action: an attack with the defense against it, or one scene with both sides in it
// for an ability.
#pragma once

#include "game/battle/control/battle_scenes.h"

namespace battle {

class ActionPlayback {
  public:
    ActionPlayback(const BattleFacts& facts, BattleCast& cast, BattleScenes& scenes)
        : facts_(facts), cast_(cast), scenes_(scenes) {}

    // `ended` runs with the end of the attacker's scene; at once when a scene is missing.
    void StartScene(const BattleTimelineItem& item, Callback<> ended);

    bool IsPlaying() const { return playing_ > 0; }  // any of its scenes
    BattleScene* SceneOfTargets() const;
    void RefreshBoss() const;  // which looks another way in heat or broken

  private:
    bool StartAbility(Callback<> ended);
    bool StartAttack(bool isEnemy, Callback<> ended);
    BattleScene* CreateScene(const std::string& model, Callback<> ended);
    void FindSkipTarget(const BattleScene& scene);
    void Face(BattleScene& scene) const;
    BattleWaitScene* WaitScene() const;

    BattleFacts facts_;
    BattleCast& cast_;
    BattleScenes& scenes_;
    int playing_ = 0;
};

}  // namespace battle
