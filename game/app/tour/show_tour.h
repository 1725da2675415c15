// The tour's ways through the show of a draw, from the tap that paid for it until the draw screen is back.
#pragma once

#include "game/app/tour/tourist.h"

void TourDrawShow(Tourist& you);  // of ten cards, with a picture of each phase
void SkipDrawShow(Visitor& you);
