// Missions: what the player's deeds have earned, for good or for the day.
#pragma once

#include "server/game_server.h"

int ClaimableMissions(const Call& call);

// Begins a later day with missions of its own. What was achieved on the last one and not claimed goes to the present box.
void StartDay(Call& call);

// The same for events that have ended. That takes other tables, and so a login.
void SettleEndedEvents(Call& call);
