// Halts the clips and particles of a battle model with all that is built into it, and lets them go on as they were.
#pragma once

#include <optional>

#include "game/battle/stage/battle_character.h"

namespace battle {

class AnimePause {
  public:
    explicit AnimePause(BattleCharacter& model) : model_(model) {}

    void PauseAnime();
    void ResumeAnime();
    void ATempoAnime();  // resumes, or else goes back to speed 1
    bool IsPause() const { return m_AnimePauseList.has_value(); }

  private:
    struct AnimePauseParam {
        Ref<Component> Player;  // of clips or of particles, or a model that remembers speeds
        float* Place;           // of the speed, in that player
        float Speed;
    };

    BattleCharacter& model_;
    std::optional<std::vector<AnimePauseParam>> m_AnimePauseList;
};

}  // namespace battle
