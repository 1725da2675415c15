// Each time that the clip switches its node on, the next hit on its fighter shows there as a number.
#pragma once

#include "engine/scene/routine.h"

namespace battle {

class BattleCamera;
class ICharacter;

class BattleDamageView : public Component {
    FIELDS(BattleDamageView, Component, )

    int m_CharacterIndex = 0;  // a slot, below 0 among the enemies; 0 for nobody
    ICharacter* m_CharacterInterface = nullptr;

    void OnEnable() override;
    void OnDisplayDamage(const BattleCamera& camera);

  private:
    Routine DisplayNextFrame();
};

}  // namespace battle
