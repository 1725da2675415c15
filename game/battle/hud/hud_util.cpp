#include "game/battle/hud/hud_util.h"

#include <algorithm>

#include "engine/scene/game.h"
#include "game/battle/setup/battle_resource.h"

namespace battle {

SpritePtr LoadSpriteAt(std::string_view path) { return BattleResource::Load<Sprite>(path); }

SpritePtr FooterSprite(int textureId, Footer state) {
    return LoadSprite("otherdl/battle/1120_footer_ch/{0:04}/footer_{0:04}_{1:02}", textureId,
                      static_cast<int>(state));
}

WeaponRateEffect RateOf(WeaponType weapon, const WeakAttribute& enemy) {
    const float percent = enemy.Percentage(weapon).value_or(100);
    return percent > 100   ? WeaponRateEffect::Up
           : percent < 100 ? WeaponRateEffect::Down
                           : WeaponRateEffect::None;
}

SpritePtr WeaponMark(WeaponType weapon, WeaponRateEffect rate) {
    return LoadSprite("Battle/Sprites/1120_select_equip/attribute/equip_attr_{:02}_{:02}",
                      static_cast<int>(weapon), static_cast<int>(rate));
}

void ShowChildren(Object& parent, bool areShown) {
    for (Object* child : parent.Children()) child->SetActive(areShown);
}

float Approach(float shown, float target, float speed) {
    const Game& game = Game::Current();
    const float step = speed * (game.timeScale == 0 ? game.RealDeltaTime() : game.DeltaTime());
    return std::clamp(target, shown - step, shown + step);
}

}  // namespace battle
