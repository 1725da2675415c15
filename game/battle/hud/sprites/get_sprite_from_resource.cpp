#include "game/battle/hud/sprites/get_sprite_from_resource.h"

#include "engine/base/log.h"
#include "game/battle/hud/hud_util.h"

namespace battle {

void GetSpriteFromResource::Awake() {
    if (!m_TargetImage) m_TargetImage = Get<Image>();
    if (!m_TargetImage)
        return Log::Warning("Imageコンポーネントが未設定です。\n[{}] - GetSpriteFromResoure", object().name);
    m_TargetImage->sprite = LoadSpriteAt(m_SpritePath);
}

}  // namespace battle
