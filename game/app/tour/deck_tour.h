// The tour's way through the teams, from the home screen and back to it: a second team is formed automatically, and one
// of its slots is edited.
#pragma once

#include "game/app/tour/tourist.h"

void TourDecks(Tourist& you);
