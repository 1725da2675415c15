// The tour's way through the player's cards, from the home screen and back to it: the list with its strip, its order and
// its two modes, one card, and the album.
#pragma once

#include "game/app/tour/tourist.h"

void TourCardList(Tourist& tourist);
