// Friends, requests, cheers and profiles. Between two accounts every change is written on both sides.
#include "server/endpoints/friends.h"

#include <algorithm>

#include "server/endpoints/endpoints.h"
#include "server/endpoints/peers.h"
#include "server/endpoints/shared.h"

namespace {

std::string Today(const Call& call) { return call.now.Text().substr(0, 10); }

Player::Friend* Row(Player& player, int userId) {
    const auto found = std::ranges::find(player.friends, userId, &Player::Friend::user_id);
    return found == player.friends.end() ? nullptr : &*found;
}

bool HasRoom(const Design& design, const Player& player) {
    return player.FriendCount() < FriendLimit(design, player.level);
}

// The other's account, to be changed; none for a made-up player.
Player* OtherSide(Call& call, int userId) {
    return call.design.Other(userId) ? nullptr : call.Change(userId);
}

// A stranger's row stays for the day of a cheer: to part and meet again earns no second one.
void Note(const Call& call, Player& player, int userId, Relation status) {
    Player::Friend* row = Row(player, userId);
    if (!row) row = &player.friends.emplace_back();
    row->user_id = userId;
    row->status = status;
    if (status == ASKED || status == ASKS) row->request_datetime = call.now.Text();
    std::erase_if(player.friends, [today = Today(call)](const Player::Friend& other) {
        return other.status == STRANGER && other.cheered_on != today;
    });
}

void Relate(Call& call, int userId, Relation status) {
    call.changed = true;
    Note(call, call.player, userId, status);
    if (Player* other = OtherSide(call, userId))
        Note(call, *other, call.player.id, status == ASKED ? ASKS : status);
}

TrnFriendData Describe(Call& call, const Peer& peer) {
    TrnFriendData row;
    row.user_id = peer.profile.user_id;
    row.nickname = peer.profile.nickname;
    row.comment = peer.profile.comment;
    row.level = peer.profile.level;
    row.mst_tov_card_id = peer.profile.user_tov_card_data.mst_tov_card_id;
    row.last_login_timestamp = peer.lastLogin;
    const Player::Friend* relation = Row(call.player, row.user_id);
    if (!relation) return row;
    row.cheer_flg = relation->cheered_on == Today(call);
    if (relation->status == FRIEND) row.status = static_cast<int>(FriendStatusCode::FRIENDED);
    if (relation->status == ASKED) row.status = static_cast<int>(FriendStatusCode::REQUESTING);
    row.request_datetime = relation->request_datetime;
    return row;
}

std::vector<TrnFriendData> With(Call& call, Relation status) {
    std::vector<TrnFriendData> rows;
    for (const Player::Friend& relation : call.player.friends)
        if (const auto peer = relation.status == status ? FindPeer(call, relation.user_id) : std::nullopt)
            rows.push_back(Describe(call, *peer));
    return rows;
}

template <class Request>
void OnList(GameServer& server, Relation status) {
    server.On<Request>([status](Call& call, const Request&, ResponseFriendList& reply) {
        reply.user_friend_list = With(call, status);
        reply.charge_ap = call.player.charge_ap;
        return Error::NO_ERROR;
    });
}

// Ends a relation of one kind, and answers with those of that kind that are left.
template <class Request, class Reply = typename Request::Reply>
void OnEnd(GameServer& server, Relation status, std::vector<TrnFriendData> Reply::* left) {
    server.On<Request>([status, left](Call& call, const Request& request, Reply& reply) {
        if (StatusOf(call.player, request.user_id) != status) return Error::FRIEND_SELECT_ERROR_ID_NOT_FOUND;
        Relate(call, request.user_id, STRANGER);
        reply.*left = With(call, status);
        return Error::NO_ERROR;
    });
}

Error::CodeType Befriend(Call& call, int userId) {
    const Player* other = OtherSide(call, userId);
    if (!HasRoom(call.design, call.player) || (other && !HasRoom(call.design, *other)))
        return Error::FRIEND_FRIEND_NUM_LIMIT;
    Relate(call, userId, FRIEND);
    return Error::NO_ERROR;
}

Error::CodeType Search(Call& call, const APIFriendSearch& request, ResponseFriendSearch& reply) {
    if (request.user_id == call.player.id) return Error::FRIEND_SELECT_ERROR_MY_USER_ID;
    const std::optional<Peer> peer = FindPeer(call, request.user_id);
    if (!peer) return Error::FRIEND_SELECT_ERROR_ID_NOT_FOUND;
    reply.user_friend_list.push_back(Describe(call, *peer));
    return Error::NO_ERROR;
}

// Two who ask each other, as after a battle together, are friends.
Error::CodeType Ask(Call& call, const APIFriendRequest& request, ResponseFriendRequest& reply) {
    if (request.user_id == call.player.id) return Error::FRIEND_SELECT_ERROR_MY_USER_ID;
    if (!FindPeer(call, request.user_id)) return Error::FRIEND_SELECT_ERROR_ID_NOT_FOUND;
    const int status = StatusOf(call.player, request.user_id);
    if (status == ASKED || status == FRIEND) return Error::FRIEND_USER_FRIEND_DUPLICATED;
    Error::CodeType code = Error::NO_ERROR;
    if (status == ASKS)
        code = Befriend(call, request.user_id);
    else
        Relate(call, request.user_id, ASKED);
    reply.user_friend_request_list = With(call, ASKED);
    return code;
}

Error::CodeType Approve(Call& call, const APIFriendApproval& request, ResponseFriendApproval& reply) {
    if (StatusOf(call.player, request.user_id) != ASKS) return Error::FRIEND_SELECT_ERROR_ID_NOT_FOUND;
    const Error::CodeType code = Befriend(call, request.user_id);
    reply.user_friend_list = With(call, FRIEND);
    return code;
}

// A point of AP for each of the two, once a day.
Error::CodeType Cheer(Call& call, const APIFriendCheer& request, ResponseFrinedCheer& reply) {
    for (const auto& cheered : request.cheer_friend_list) {
        Player::Friend* relation = Row(call.player, cheered.user_id);
        if (!relation || relation->status != FRIEND || relation->cheered_on == Today(call)) continue;
        const std::optional<Peer> peer = FindPeer(call, cheered.user_id);
        if (!peer) continue;
        call.changed = true;
        relation->cheered_on = Today(call);
        call.player.charge_ap++;
        if (Player* other = OtherSide(call, cheered.user_id)) other->charge_ap++;
        call.player.Did(Deed::Cheer, call.now);
        reply.user_friend_list.push_back(Describe(call, *peer));
    }
    // The client takes any answer to a single cheer for a point won.
    if (request.cheer_friend_list.size() == 1 &&
        StatusOf(call.player, request.cheer_friend_list.front().user_id) != FRIEND)
        return Error::FRIEND_SELECT_ERROR_ID_NOT_FOUND;
    reply.user_item_list = call.player.items;
    reply.charge_ap = call.player.charge_ap;
    return Error::NO_ERROR;
}

Error::CodeType Collect(Call& call, const APIFriendGetAp&, ResponseFriendGetAp&) {
    call.changed = true;
    const int ap = call.player.Ap(call.design, call.now) + std::exchange(call.player.charge_ap, 0);
    call.player.SetAp(call.design, call.now, ap);
    return Error::NO_ERROR;
}

Error::CodeType ShowProfile(Call& call, const APIFriendDetail& request, ResponseFriendDetail& reply) {
    const std::optional<Peer> peer = FindPeer(call, request.user_id);
    if (!peer) return Error::FRIEND_SELECT_ERROR_ID_NOT_FOUND;
    const TrnFriendData row = Describe(call, *peer);
    reply = peer->profile;
    reply.cheer_flg = row.cheer_flg;
    reply.status = row.status;
    return Error::NO_ERROR;
}

}  // namespace

void HearFromMadeUpPlayers(Call& call) {
    for (Player::Friend& other : call.player.friends) {
        if (!call.design.Other(other.user_id)) continue;
        if (other.status == ASKED && HasRoom(call.design, call.player)) other.status = FRIEND;
        if (other.status != FRIEND || other.cheered_on.empty() || other.cheered_on >= Today(call)) continue;
        other.cheered_on.clear();
        call.player.charge_ap++;
    }
}

void AddFriendEndpoints(GameServer& server) {
    OnList<APIFriendList>(server, FRIEND);
    OnList<APIFriendRequestList>(server, ASKED);
    OnList<APIFriendPendingList>(server, ASKS);
    OnEnd<APIFriendDelete>(server, FRIEND, &ResponseFriendDelete::user_friend_list);
    OnEnd<APIFriendRequestDelete>(server, ASKED, &ResponseFriendRequestDelete::user_friend_request_list);
    OnEnd<APIFriendPendingDelete>(server, ASKS, &ResponseFriendPendingDelete::user_friend_pending_list);
    server.On<APIFriendSearch>(Search);
    server.On<APIFriendRequest>(Ask);
    server.On<APIFriendApproval>(Approve);
    server.On<APIFriendCheer>(Cheer);
    server.On<APIFriendGetAp>(Collect);
    server.On<APIFriendDetail>(ShowProfile);
}
