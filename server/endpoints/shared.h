// Parts of replies that endpoints of several subjects send, and rules that they share.
#pragma once

#include "game/api/endpoints/cards.h"
#include "game/api/endpoints/quests.h"
#include "server/game_server.h"

std::vector<ResponseQuestMap::MapDeckData> MapDecks(Call& call);
std::vector<ResponseQuestMap::SupportUserData> OfferedSupporters(const Call& call);
std::vector<TrnItemData> ItemsOf(const Call& call, ItemType type);
std::vector<TrnCharacterData> Characters(const Call& call);
TrnLeaderData Leader(Call& call);

int StatusOf(const Player& player, int otherId);  // Relation

// Adds experience to a card, up to its highest level. Returns what could be used.
int Strengthen(const Design& design, TrnTovCardData& card, int exp);
int Strengthen(const Design& design, TrnSceneCardData& card, int exp);
