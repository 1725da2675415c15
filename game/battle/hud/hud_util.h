// What all panels of a battle do: find their pictures, show and hide their parts, and move their gauges.
#pragma once

#include <fmt/format.h>

#include "engine/scene/object.h"
#include "engine/ui/image.h"
#include "game/battle/engine/fighter/weak_attribute.h"

namespace battle {

// From the battle's bundles or the app package; none when neither has it.
SpritePtr LoadSpriteAt(std::string_view path);
template <class... Values>
SpritePtr LoadSprite(fmt::format_string<Values...> path, Values&&... values) {
    return LoadSpriteAt(fmt::format(path, std::forward<Values>(values)...));
}

// A fighter's picture on its panel.
enum class Footer { Sound = 1, Worn = 3, Failing = 4, Highlight = 5 };
SpritePtr FooterSprite(int textureId, Footer state);

// How an enemy takes a type of weapon.
enum class WeaponRateEffect { None = 1, Up, Down };
WeaponRateEffect RateOf(WeaponType weapon, const WeakAttribute& enemy);
SpritePtr WeaponMark(WeaponType weapon, WeaponRateEffect rate);

// A part that the template has left out is passed over.
inline void Show(const Ref<Object>& part, bool isShown) {
    if (part) part->SetActive(isShown);
}
template <class T>
void Show(const Ref<T>& part, bool isShown) {
    if (part) part->object().SetActive(isShown);
}
void ShowChildren(Object& parent, bool areShown);

// One frame's step of a gauge that moves by `speed` a second of the battle's time, and lands exactly. In a pause it
// catches up in real time.
float Approach(float shown, float target, float speed);

}  // namespace battle
