// Shows on the team, in the wait scene, the buffs and ailments whose turn it is to be shown: at most one a fighter in each
// pass. A condition says with its play id in which phase that is.
#pragma once

#include "game/battle/engine/turn/battle_wave_status.h"
#include "game/battle/stage/battle_wait_scene.h"

namespace battle {

class ConditionEffects {
  public:
    enum Phase { None = 0, BeforeAction = 1, AfterAction = 3, Lasting = 4 };

    Phase m_CurrentPlayEffectId = None;

    // Takes the effects of the last pass away. False when there was nothing more to show in this phase.
    bool ShowNext(const BattleWaitScene& scene, const BattleWaveStatus& team);
    void RenewLasting();  // they are shown again after every action

    static std::shared_ptr<const Prefab> GetConditionEffect(const Condition& condition);

  private:
    std::vector<Ref<Object>> m_ParticleEffects;
    std::vector<std::pair<BattleCharacterStatus*, int>> m_ContinueBuffers;  // bearers, and serial numbers
};

}  // namespace battle
