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
    // The camera sets out from where the last action was. Its attacker, and those who replace the fallen, step into line.
    void ComeBackFrom(const BattleTimelineItem& item, const FighterList& fallen) const;

    // The camera comes back and the clip plays; the clip alone. `ended` runs at once when there is no scene.
    void ReplayBattleWaitScene(Callback<> ended) const;
    void ResumeBattleWaitScene(Callback<> ended) const;

    // For a fall that no action of this battle has brought about. False when nothing shows it.
    bool PlayRetreatAnime(const BattleCharacterStatus& fallen,
                          BattleCharacter::CharacterAnimeEndHandler ended) const;

    bool IsBattleWaitRemake() const;    // somebody has fallen or risen since the scene was built
    void GetRetreatCharacters() const;  // hides the fallen

  private:
    void CreateBattleWaitScene();

    BattleFacts facts_;
    BattleCast& cast_;
    BattleScenes& scenes_;
};

}  // namespace battle
