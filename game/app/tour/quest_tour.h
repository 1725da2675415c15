// The tour's way through the quests, for a new player, from the home screen and back to it: the five areas of the first
// map with their battles and results, skips until the AP runs out, the AP picker, and the events.
#pragma once

#include "game/app/tour/tourist.h"

void TourQuests(Tourist& tourist);
