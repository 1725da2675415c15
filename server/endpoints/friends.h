// What a login does among friends.
#pragma once

#include "server/game_server.h"

// The made-up players answer what they were asked, and return the cheers of an earlier day.
void HearFromMadeUpPlayers(Call& call);
