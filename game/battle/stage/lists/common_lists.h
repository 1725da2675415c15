// The lists of the whole battle, in which every search for a name ends. They stand on the controller's object and
// load themselves.
#pragma once

#include "game/assets/sprite_anim_manage.h"
#include "game/battle/stage/lists/audio_manage.h"
#include "game/battle/stage/lists/effect_manage.h"

namespace battle {

class CommonEffectManage : public EffectManage {
    FIELDS(CommonEffectManage, EffectManage, )
    void Awake() override;
};

class CommonSoundEffectManage : public AudioManage {
    FIELDS(CommonSoundEffectManage, AudioManage, )
    void Awake() override;
};

class CommonSpriteAnimManage : public SpriteAnimManage {
    FIELDS(CommonSpriteAnimManage, SpriteAnimManage, )
    void Awake() override;
};

class CutinSpriteManage : public SpriteAnimManage {
    FIELDS(CutinSpriteManage, SpriteAnimManage, )
    void Awake() override;
};

}  // namespace battle
