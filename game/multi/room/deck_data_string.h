// A team as the text that a member shows to the others, which `DeckManager::setTeamMultiResult` reads.
#pragma once

#include "game/data/user/decks.h"

// Of the fighters with which a quest starts.
std::string DeckDataString(const std::vector<TrnDeckData>& fighters);
