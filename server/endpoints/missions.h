// Missions: what the player's deeds have earned, for good or for the day.
#pragma once

#include "server/game_server.h"

int ClaimableMissions(Call& call);
