// The tutorial, and the help of a first visit.
#pragma once

#include "game/app/tour/tourist.h"

// Does the next thing that the tutorial asks for, or lets a moment pass.
void FollowTutorial(Visitor& you);

void TourTutorial(Tourist& you);   // from the first login to the second
void TourFirstHelp(Tourist& you);  // that of the home screen; no other comes afterwards
