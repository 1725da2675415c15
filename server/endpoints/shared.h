// Parts of replies that endpoints of several subjects send, and rules that they share.
#pragma once

#include "engine/base/random.h"
#include "game/api/endpoints/quests.h"
#include "server/game_server.h"

std::vector<ResponseQuestMap::MapDeckData> MapDecks(Call& call);
// Friends first, by the levels of their cards: a quest begins with the first of all unless the player chooses.
std::vector<ResponseQuestMap::SupportUserData> OfferedSupporters(const Call& call);
std::vector<TrnItemData> Held(const Player& player);
std::vector<TrnItemData> ItemsOf(const Call& call, ItemType type);
// What screens compare prices with; coins, bond points and energy count as items there.
std::vector<TrnItemData> Stock(const Player& player);
std::vector<TrnCharacterData> Characters(const Call& call);
TrnLeaderData Leader(Call& call);

Relation StatusOf(const Player& player, int otherId);
bool IsBonusDue(const Call& call);  // the day's, which a login brings

// Adds experience to a card, up to its highest level. Returns what could be used.
int Strengthen(const Design& design, TrnTovCardData& card, int exp);
int Strengthen(const Design& design, TrnSceneCardData& card, int exp);

// One of the rows whose `key` is `id`, drawn by their weights. None when there is nothing to draw.
template <class Row>
const Row* DrawRow(const auto& table, int Row::* key, int id, int Row::* weight, Random& random) {
    int all = 0;
    for (const Row& row : table)
        if (row.*key == id) all += row.*weight;
    int ticket = random.Range(0, all);
    for (const Row& row : table)
        if (row.*key == id && (ticket -= row.*weight) < 0) return &row;
    return nullptr;
}
