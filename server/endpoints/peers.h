// Other players as one player meets them: those with an account here, and the made-up ones of the design, who keep a
// lone player company. Endpoints see no difference between the two.
#pragma once

#include <optional>

#include "game/api/endpoints/friends.h"
#include "server/game_server.h"

struct Peer {
    ResponseFriendDetail profile;  // without how the two stand to each other
    TrnDeckData support;           // the fighter who is lent; it has no cards while the slot is empty
    std::string lastLogin;         // as friend lists tell it

    bool Lends() const { return !support.tov_card_data.empty(); }
};

std::optional<Peer> FindPeer(const Call& call, int userId);

int FriendLimit(const Design& design, int level);
