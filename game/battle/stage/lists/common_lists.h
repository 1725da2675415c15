// The lists of the whole battle, where names are looked up last. They are components on the controller's object, and
// load themselves.
#pragma once

#include "game/assets/sprite_anim_list.h"
#include "game/battle/stage/lists/audio_list.h"
#include "game/battle/stage/lists/effect_list.h"

namespace battle {

class CommonEffectList : public EffectList {
    FIELDS(CommonEffectList, EffectList, )
    void Awake() override;
};

class CommonSoundEffectList : public AudioList {
    FIELDS(CommonSoundEffectList, AudioList, )
    void Awake() override;
};

class CommonSpriteAnimList : public SpriteAnimList {
    FIELDS(CommonSpriteAnimList, SpriteAnimList, )
    void Awake() override;
};

class CutinSpriteList : public SpriteAnimList {
    FIELDS(CutinSpriteList, SpriteAnimList, )
    void Awake() override;
};

}  // namespace battle
