// Other players: friends, requests, cheers and profiles. Who was asked agrees by the next login.
#include "game/api/endpoints/friends.h"

#include <algorithm>

#include "server/endpoints/endpoints.h"
#include "server/endpoints/shared.h"

namespace {

Player::Friend* Row(Player& player, int userId) {
    const auto found = std::ranges::find(player.friends, userId, &Player::Friend::user_id);
    return found == player.friends.end() ? nullptr : &*found;
}

TrnFriendData Describe(Call& call, const OtherPlayer& other) {
    const Player::Friend* relation = Row(call.player, other.user_id);
    TrnFriendData row;
    row.user_id = other.user_id;
    row.nickname = other.nickname;
    row.comment = other.comment;
    row.level = other.level;
    row.mst_tov_card_id = other.mst_tov_card_id;
    row.last_login_timestamp =
        other.hours_away == 0 ? "0000-00-00 00:00:00" : call.now.Plus(-3600 * other.hours_away).Text();
    if (!relation) return row;
    row.cheer_flg = relation->cheered_on == call.now.Text().substr(0, 10);
    if (relation->status == FRIEND) row.status = static_cast<int>(FriendStatusCode::FRIENDED);
    if (relation->status == ASKED) row.status = static_cast<int>(FriendStatusCode::REQUESTING);
    row.request_datetime = relation->request_datetime;
    return row;
}

std::vector<TrnFriendData> With(Call& call, int status) {
    std::vector<TrnFriendData> rows;
    for (const Player::Friend& relation : call.player.friends)
        if (const OtherPlayer* other = call.design.Other(relation.user_id);
            other && relation.status == status)
            rows.push_back(Describe(call, *other));
    return rows;
}

int FriendLimit(const Call& call) {
    const MstUserLevel* level = call.design.mst_user_level.Find(call.player.level);
    return level ? level->friend_limit : 0;
}

template <class Request>
void OnList(GameServer& server, int status) {
    server.On<Request>([status](Call& call, const Request&, ResponseFriendList& reply) {
        reply.user_friend_list = With(call, status);
        reply.charge_ap = call.player.charge_ap;
        return Error::NO_ERROR;
    });
}

// Ends a relation of one kind.
Error::CodeType End(Call& call, int userId, int status) {
    const Player::Friend* relation = Row(call.player, userId);
    if (!relation || relation->status != status) return Error::FRIEND_SELECT_ERROR_ID_NOT_FOUND;
    call.changed = true;
    std::erase_if(call.player.friends, [userId](const Player::Friend& row) { return row.user_id == userId; });
    return Error::NO_ERROR;
}

Error::CodeType Ask(Call& call, const APIFriendRequest& request, ResponseFriendRequest& reply) {
    if (request.user_id == call.player.id) return Error::FRIEND_SELECT_ERROR_MY_USER_ID;
    if (!call.design.Other(request.user_id)) return Error::FRIEND_SELECT_ERROR_ID_NOT_FOUND;
    if (Row(call.player, request.user_id)) return Error::FRIEND_USER_FRIEND_DUPLICATED;
    call.changed = true;
    Player::Friend& relation = call.player.friends.emplace_back();
    relation.user_id = request.user_id;
    relation.status = ASKED;
    relation.request_datetime = call.now.Text();
    reply.user_friend_request_list = With(call, ASKED);
    return Error::NO_ERROR;
}

Error::CodeType Approve(Call& call, const APIFriendApproval& request, ResponseFriendApproval& reply) {
    Player::Friend* relation = Row(call.player, request.user_id);
    if (!relation || relation->status != ASKS) return Error::FRIEND_SELECT_ERROR_ID_NOT_FOUND;
    if (static_cast<int>(With(call, FRIEND).size()) >= FriendLimit(call))
        return Error::FRIEND_FRIEND_NUM_LIMIT;
    call.changed = true;
    relation->status = FRIEND;
    reply.user_friend_list = With(call, FRIEND);
    return Error::NO_ERROR;
}

Error::CodeType Cheer(Call& call, const APIFriendCheer& request, ResponseFrinedCheer& reply) {
    const std::string today = call.now.Text().substr(0, 10);
    for (const auto& cheered : request.cheer_friend_list) {
        Player::Friend* relation = Row(call.player, cheered.user_id);
        const OtherPlayer* other = call.design.Other(cheered.user_id);
        if (!relation || !other || relation->status != FRIEND || relation->cheered_on == today) continue;
        call.changed = true;
        relation->cheered_on = today;
        call.player.charge_ap++;
        call.player.Did(Deed::Cheer, call.now);
        reply.user_friend_list.push_back(Describe(call, *other));
    }
    reply.user_item_list = call.player.items;
    reply.charge_ap = call.player.charge_ap;
    return Error::NO_ERROR;
}

Error::CodeType ShowProfile(Call& call, const APIFriendDetail& request, ResponseFriendDetail& reply) {
    const OtherPlayer* other = call.design.Other(request.user_id);
    if (!other) return Error::FRIEND_SELECT_ERROR_ID_NOT_FOUND;
    const TrnFriendData row = Describe(call, *other);
    const MstUserLevel* level = call.design.mst_user_level.Find(other->level);
    TrnTovCardData card;
    card.mst_tov_card_id = other->mst_tov_card_id;
    card.level = other->card_level;
    Refresh(call.design, card);

    reply.user_id = other->user_id;
    reply.nickname = other->nickname;
    reply.comment = other->comment;
    reply.level = other->level;
    reply.exp = level ? level->exp : 0;
    reply.max_friend_count = level ? level->friend_limit : 0;
    reply.now_friend_count = reply.max_friend_count / 2;
    reply.max_tov_card_count = reply.max_scene_card_count = call.design.Setting("CARD_LIMIT");
    reply.now_tov_card_count = std::min(reply.max_tov_card_count, 6 + other->level);
    reply.now_scene_card_count = std::min(reply.max_scene_card_count, 4 + other->level);
    reply.cheer_flg = row.cheer_flg;
    reply.status = row.status;
    reply.mst_character_id = call.design.mst_tov_card.Find(other->mst_tov_card_id)->mst_character_id;
    reply.hp = card.hp[0];
    reply.attack = card.attack[0];
    reply.defense = card.defense[0];
    reply.agility = card.agility[0];
    reply.user_tov_card_data.mst_tov_card_id = card.mst_tov_card_id;
    reply.user_tov_card_data.level = card.level;
    for (int frame = 1; frame <= 3; frame++) {
        auto& scene = reply.user_scene_card_data.emplace_back();
        scene.set_no = frame;
        if (frame > 1 || other->mst_scene_card_id == 0) continue;
        scene.mst_scene_card_id = other->mst_scene_card_id;
        scene.level = other->card_level / 2 + 1;
    }
    for (const AbilityList& effect : card.ability_list) {
        auto& value = reply.ability_list.emplace_back();
        value.mst_ability_effect_id = effect.mst_ability_effect_id;
        value.hit_percentage = effect.hit_percentage;
        value.value = effect.value;
    }
    return Error::NO_ERROR;
}

}  // namespace

void AddFriendEndpoints(GameServer& server) {
    OnList<APIFriendList>(server, FRIEND);
    OnList<APIFriendRequestList>(server, ASKED);
    OnList<APIFriendPendingList>(server, ASKS);
    server.On<APIFriendSearch>([](Call& call, const APIFriendSearch& request, ResponseFriendSearch& reply) {
        if (request.user_id == call.player.id) return Error::FRIEND_SELECT_ERROR_MY_USER_ID;
        const OtherPlayer* other = call.design.Other(request.user_id);
        if (!other) return Error::FRIEND_SELECT_ERROR_ID_NOT_FOUND;
        reply.user_friend_list.push_back(Describe(call, *other));
        return Error::NO_ERROR;
    });
    server.On<APIFriendRequest>(Ask);
    server.On<APIFriendApproval>(Approve);
    server.On<APIFriendRequestDelete>(
        [](Call& call, const APIFriendRequestDelete& request, ResponseFriendRequestDelete& reply) {
            const Error::CodeType ended = End(call, request.user_id, ASKED);
            reply.user_friend_request_list = With(call, ASKED);
            return ended;
        });
    server.On<APIFriendPendingDelete>(
        [](Call& call, const APIFriendPendingDelete& request, ResponseFriendPendingDelete& reply) {
            const Error::CodeType ended = End(call, request.user_id, ASKS);
            reply.user_friend_pending_list = With(call, ASKS);
            return ended;
        });
    server.On<APIFriendDelete>([](Call& call, const APIFriendDelete& request, ResponseFriendDelete& reply) {
        const Error::CodeType ended = End(call, request.user_id, FRIEND);
        reply.user_friend_list = With(call, FRIEND);
        return ended;
    });
    server.On<APIFriendCheer>(Cheer);
    server.On<APIFriendGetAp>([](Call& call, const APIFriendGetAp&, ResponseFriendGetAp&) {
        call.changed = true;
        const int ap = call.player.Ap(call.design, call.now) + std::exchange(call.player.charge_ap, 0);
        call.player.SetAp(call.design, call.now, ap);
        return Error::NO_ERROR;
    });
    server.On<APIFriendDetail>(ShowProfile);
}
