// A controller that shows more between two actions than a battle does: each member's conditions, and a fade from turn to
// turn.
#pragma once

#include "game/battle/control/battle_scene_control.h"
#include "game/battle/unopened/condition_effects.h"

namespace battle {

class BattleInterludes : public BattleSceneControl {
    FIELDS(BattleInterludes, BattleSceneControl, )

    void SceneUpdate();  // offers the skip only while it would do something
    void StartTurnFade(Callback<> ended);
    void EndTurnFade(Callback<> ended);

    bool IsBattleWaitRemake() const;    // somebody has fallen or risen since the wait scene was built
    void GetRetreatCharacters() const;  // hides the fallen

  protected:
    void PlayStatusEffect();  // a state

    virtual void OnRecovery(int, const AttackRange&) {}
    virtual void OnCondition(BattleCharacterStatus&, const Condition&) {}

    void PlayWaitScene(UpdateSequenceFunction next) override;
    void PlayAction(UpdateSequenceFunction next) override;

  private:
    ConditionEffects conditions_;
};

}  // namespace battle
