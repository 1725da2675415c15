// The tour's way through the screens that grow a card.
#pragma once

#include "game/app/tour/tourist.h"

// From the home screen and back to it: strengthens and evolves a card, and breaks a limit if the player has a card twice.
void TourGrowth(Tourist& you);
