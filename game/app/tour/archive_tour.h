// The tour's way through the archive of stories, from the home screen and back to it.
#pragma once

#include "game/app/tour/tourist.h"

void TourArchive(Tourist& you);
