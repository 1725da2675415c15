// Begins the battle when its scene opens, with the controller that fits. It stands last on the object of the display and
// the common lists, so that those are awake by then.
#pragma once

#include "game/battle/control/battle_scene_control.h"

namespace battle {

class BattleInitializer : public Component {
    FIELDS(BattleInitializer, Component, )

    // Types that derive from BattleSceneControl. Who plays battles of several players puts in its own.
    static inline const TypeInfo& (*SingleControl)() = &BattleSceneControl::Type;
    static inline const TypeInfo& (*MultiControl)() = &BattleSceneControl::Type;

    void Awake() override;
};

}  // namespace battle
