// The tour's way through the draws, the shop and the items, from the home screen and back to it. It spends 52 stones.
#pragma once

#include "game/app/tour/tourist.h"

void TourShops(Tourist& you);
