// An experience gauge with its level: it climbs leg by leg, and makes a moment of each level that it reaches.
//
//     _gauge->SetLegs(before.level, result::CardLegs(card, before.level, before.exp, gain));
//     _gauge->PlayExpGaugeAnime();
//
// "Common/Parts/LevelUp" is the film that goes with it.
#pragma once

#include "engine/anim/sprite_animation.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/parts/rewards/level_up_info.h"

class ExpGauge : public Component {
    FIELDS(ExpGauge, Component,
        (Ref<Image>, _fill)
        (Ref<Text>, _level)
        (std::string, _levelPrefix)           // before the number
        (bool, _announcesLevel)               // the level shows as its leg begins, not when the gauge is full
        (Ref<SpriteAnimation>, _levelUpAnime)  // hidden until then
        (std::string, _levelUpSound))  // of the resource server; may be empty

    // Shows where the gauge stands before the gain, and fetches its sounds.
    void SetLegs(int level, std::vector<result::LevelUpInfo> legs, float fillWithoutLegs = 1);
    // The same for the player, up to the experience of the last reply.
    void SetPlayerLegs(int shownLevel, int levelBefore, int expBefore);
    void PlayExpGaugeAnime();
    bool IsDone() const { return played_ == m_LevelUpInfos.size(); }

  private:
    void OnExpGaugeUpdate(float value);
    void OnLegEnd();
    void ShowLevel(int level);

    std::vector<result::LevelUpInfo> m_LevelUpInfos;
    size_t played_ = 0;
};
