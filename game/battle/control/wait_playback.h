// Builds and plays the scene between two actions, anew each time, from who is on the field by then.
#pragma once

#include "game/battle/control/battle_scenes.h"
#include "game/battle/stage/battle_wait_scene.h"

namespace battle {

class WaitPlayback {
  public:
    Ref<BattleWaitScene> m_BattleWaitScene;  // none when its model is missing

    WaitPlayback(const BattleFacts& facts, BattleCast& cast, BattleScenes& scenes)
        : facts_(facts), cast_(cast), scenes_(scenes) {}

    void RefreshBattleWaitScene();
    void RefreshCharacterAnime() const;
    // The camera sets out from where the last action was, if there was one. Its attacker steps into line; those of the
    // team who are still awaited come down once the camera stands, and the next action waits for them.
    void ComeBackFrom(const BattleTimelineItem& item);

    // The camera comes back and the clip plays; the clip alone. `ended` runs at once when there is no scene.
    void ReplayBattleWaitScene(Callback<> ended) const;
    void ResumeBattleWaitScene(Callback<> ended) const;

    // For what befalls somebody without an action. False when nothing shows it.
    bool PlayAnime(const BattleCharacterStatus& fighter, int animation,
                   BattleCharacter::CharacterAnimeEndHandler ended) const;

  private:
    void CreateBattleWaitScene();

    BattleFacts facts_;
    BattleCast& cast_;
    BattleScenes& scenes_;
    Ref<BattleCharacter> newcomer_;
};

}  // namespace battle
