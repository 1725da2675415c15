#pragma once

#include "game/app/tour/tourist.h"

// Reads the scenario that has just been started up to its choice, looks back, and skips the rest.
void TourScenario(Tourist& you);
