// The tour's way through the character screen and the choice of the support, from the home screen and back to it.
#pragma once

#include "game/app/tour/tourist.h"

void TourDriver(Tourist& you);
