// The tour's way to what the player has earned.
#pragma once

#include "game/app/tour/tourist.h"

// After the first quests, from the home screen and back to it: missions and the present box, one reward and then all.
void TourRewards(Tourist& you);

// From a login to the home screen: chooses a present from each set on the way.
void TourSelectPresents(Tourist& you);
