#include "game/battle/unopened/battle_setup_load_gauge.h"

#include "engine/scene/tween.h"

namespace battle {

void BattleSetupLoadGauge::Update() {
    if (_isEnd) return;
    _gauge->fillAmount = _percent;
    _isEnd = _percent >= 1;
    if (_isEnd) Tween::Value(object(), 0, 1, 1.2f, {this, [this](float alpha) { _mask->color.a = alpha; }});
}

}  // namespace battle
