// The present box and the presents to choose from, as far as other endpoints need them.
#pragma once

#include "server/game_server.h"

void SendWelcomePresents(const Design& design, Player& player, DateTime now);
int WaitingPresents(const Call& call);
void TidyPresents(Call& call);  // throws out the oldest of what was received, or has expired

// The sets that the player has earned and not yet chosen from; each login tells them.
std::vector<SelectReward> OpenChoices(const Call& call);
