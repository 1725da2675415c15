// What the event list needs of the quests for several players.
#pragma once

#include "game/api/endpoints/events.h"
#include "server/game_server.h"

// Adds the quests for several players to the event list, and lets the player into the room service.
void OfferMultiQuests(Call& call, ResponseQuestEventList& reply);
