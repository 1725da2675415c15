// The button of a battle's panels. Unlike the standard one it is never silent, answers a press even when it cannot be
// used, and beckons at the same pace at every speed of the battle.
#pragma once

#include "game/ui/widgets/button_manager.h"

namespace battle {

class BattleButtonManager : public ButtonManager {
    FIELDS(BattleButtonManager, ButtonManager, )

    void Awake() override;

  protected:
    bool TakesPress() const override { return true; }
};

}  // namespace battle
