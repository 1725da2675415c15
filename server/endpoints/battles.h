// A battle between its two requests, whatever kind of quest it belongs to: who fights whom at the start, and what the
// result brings.
#pragma once

#include "game/api/endpoints/quests.h"
#include "server/game_server.h"

// What is fought for: the enemies' waves, the price and the gain.
struct Encounter {
    std::string mst_enemy_wave_ids;
    int ap = 0;
    int exp = 0;
    std::vector<int> packs{};  // won every time
    int shieldPercent = 100;
    std::optional<int64_t> seed{};  // all who fight with the same one meet the same enemies
};

std::vector<int> EnemiesOf(const Design& design, const Encounter& encounter);
int RecommendedLevel(const Design& design, const Encounter& encounter);  // of the team's cards
std::vector<RewardInfo> ContentsOf(const Design& design, const std::vector<int>& packs);

std::vector<int> CardsOf(const Player& player, int deckId);  // the unit cards of a team

// A battle that gets no result counts as lost, and its AP comes back. For every request that only comes from a player
// who is in none: the reply to his start was lost, or he has left.
void GiveUpBattle(Call& call);

// Takes the AP, fills the reply and remembers the battle in `player.quest`, to which the caller adds which one it is.
Error::CodeType StartBattle(Call& call, const Encounter& encounter, int deckId,
                            std::optional<int> supporterId, QuestStartData& reply);

// What was won, given to the player and written down for the reply.
class Spoils {
  public:
    void Take(Call& call, const std::vector<RewardInfo>& rewards);
    template <class Reply>
    void AddTo(Reply& reply) const {
        reply.tov_coin += coins_;
        reply.energy += energy_;
        reply.friend_point += bondPoints_;
    }
    const std::vector<RewardInfo>& Rewards() const { return rewards_; }

  private:
    void Note(const RewardInfo& reward);  // one entry for each thing: screens have room for few

    std::vector<RewardInfo> rewards_;
    int coins_ = 0, energy_ = 0, bondPoints_ = 0;
};

// Ends the remembered battle. A loss gives the AP back; a win gives what was drawn at its start, and what `extra` holds.
void FinishBattle(Call& call, bool won, const std::vector<RewardInfo>& extra, ResponseQuestResult& reply);
// All that a win with these cards would bring. The AP is the caller's to take.
Spoils SkipBattle(Call& call, const Encounter& encounter, const std::vector<int>& cards);
