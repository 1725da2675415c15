// The lot behind every drawn card.
#pragma once

#include "server/design.h"

// One row of that table of weights, each as often as it weighs; none when the table is empty.
const MstGachaWeight* DrawPrize(const Design& design, int weightId);
