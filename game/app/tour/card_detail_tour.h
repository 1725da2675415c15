// The tour's looks at a single card. Each begins when the card has been tapped in its list, and ends with the back button.
#pragma once

#include "game/app/tour/tourist.h"

void TourCardDetail(Tourist& tourist);
void TourAlbumCardDetail(Tourist& tourist);
