// Lets a battle be heard: the voices of its fighters, and the music of its waves.
#pragma once

#include "game/battle/engine/battle_information.h"

namespace battle {

class BattleVoiceController : public BattleSound {
  public:
    static int GetVoiceId(VoiceType type);  // some kinds have two, which take turns by chance

    void PlayVoice(int voiceCharacterId, VoiceType type) override;
    void CrossFadeMusic(const char* name, float speed) override;

  private:
    double lastCry_ = -1000;  // of pain, in real time
};

}  // namespace battle
