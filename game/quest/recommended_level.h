// The level that a quest recommends for the team's cards. The server ends it where a card stands without limit breaks, so
// that the last number says only that those are wanted as well.
#pragma once

#include <string>

bool WantsLimitBreaks(int recommendedLevel);
std::string RecommendedLevelText(int recommendedLevel);
