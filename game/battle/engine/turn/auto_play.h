// Plays the player's side when the player has switched auto mode on.
#pragma once

#include "game/battle/engine/battle_information.h"

namespace battle {

// Locks on to the weakest enemy, and arms each fighter against it. Requesting abilities is the caller's part.
void AimAndArm(BattleInformation& battle);

}  // namespace battle
