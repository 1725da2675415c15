// Lets a battle be heard: the voices of its fighters, and the music of its waves.
#pragma once

#include "game/battle/engine/battle_infomation.h"

namespace battle {

class BattleVoiceController : public BattleSound {
  public:
    static int GetVoiseId(VoiseType type);  // some kinds have two, which take turns by chance

    void PlayVoise(int voiceCharacterId, VoiseType type) override;
    void CrossFadeMusic(const char* name, float speed) override;
};

}  // namespace battle
