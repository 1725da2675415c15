#include "server/endpoints/presents.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/base/text.h"
#include "game/api/endpoints/home.h"
#include "server/endpoints/endpoints.h"

namespace {

bool HasExpired(const Call& call, const Player::Present& present) {
    return DateTime::Parse(present.limit_date).value_or(call.now) < call.now;
}

// The client is told no count, and shows no name beside the picture: the title says both.
std::string TitleOf(const Design& design, const Player::Present& present) {
    const auto type = static_cast<RewardType>(present.present_type);
    const auto titled = [&](const auto* goods, const std::string& count = "") {
        return goods ? fmt::format("{}：{}{}", present.title, goods->name, count) : present.title;
    };
    if (type == RewardType::TovCard) return titled(design.mst_tov_card.Find(present.present_id));
    if (type == RewardType::SceneCard) return titled(design.mst_scene_card.Find(present.present_id));
    return titled(design.mst_item.Find(present.present_id), fmt::format(" ×{}", present.count));
}

// The newest first, but all that wait before those that were received.
std::vector<TrnPresentData> Presents(const Call& call) {
    std::vector<TrnPresentData> rows;
    for (const Player::Present& present : call.player.presents) {
        if (HasExpired(call, present)) continue;
        TrnPresentData& row = rows.emplace_back();
        row.user_present_id = present.id;
        row.present_type = present.present_type;
        row.present_id = present.present_id;
        row.title = TitleOf(call.design, present);
        row.message = present.message;
        row.limit_date = present.limit_date.empty() ? NON_LIMIT_TIME : present.limit_date;
        row.active_flg = !present.received;
    }
    std::ranges::sort(rows, std::greater(), [](const TrnPresentData& row) {
        return std::pair(row.active_flg, row.user_present_id);
    });
    return rows;
}

// The kinds by which the present box is emptied.
bool IsOfKind(const Player::Present& present, int kind) {
    const auto type = static_cast<RewardType>(present.present_type);
    const bool card = type == RewardType::TovCard || type == RewardType::SceneCard;
    return kind == 0 || kind == (type == RewardType::Item ? 1 : card ? 2 : 3);
}

Error::CodeType Receive(Call& call, const APIPresentGet& request, ResponsePresentGet& reply) {
    bool full = false;
    for (Player::Present& present : call.player.presents) {
        const bool asked = request.get_type == 1 ? IsOfKind(present, request.user_present_type)
                                                 : present.id == request.user_present_id;
        if (!asked || present.received || HasExpired(call, present)) continue;
        const RewardInfo reward = RewardOf(present.present_type, present.present_id, present.count);
        if (!call.player.HasRoomFor(reward)) {
            full = true;
            continue;
        }
        call.changed = true;
        present.received = 1;
        call.player.Give(call.design, reward);
        reply.get_present_list.push_back(present.id);
    }
    if (reply.get_present_list.empty())
        return full ? Error::MAXIMUM_POSSETION : Error::PRESENT_SELECT_ERROR_ID_NOT_FOUND;
    reply.user_present_list = Presents(call);
    return Error::NO_ERROR;
}

// A candidate is only a number; like the client, the first table that holds it says what it is.
std::optional<RewardType> KindOf(const Design& design, int mstId) {
    if (design.mst_tov_card.Find(mstId)) return RewardType::TovCard;
    if (design.mst_scene_card.Find(mstId)) return RewardType::SceneCard;
    if (design.mst_item.Find(mstId)) return RewardType::Item;
    return std::nullopt;
}

Error::CodeType Choose(Call& call, const APIRewardGet& request, ResponseBase&) {
    // Who chooses again has lost the reply, and can't leave the screen without one. The first choice stands.
    if (std::ranges::count(call.player.choices, request.mst_select_reward_id)) return Error::NO_ERROR;
    const std::vector<SelectReward> open = OpenChoices(call);
    const auto set = std::ranges::find(open, request.mst_select_reward_id, &SelectReward::select_reward_id);
    if (set == open.end()) return Error::PRESENT_SELECT_ERROR_ID_NOT_FOUND;
    const std::optional<RewardType> kind = KindOf(call.design, request.mst_id);
    if (!kind || !std::ranges::count(set->mst_list, request.mst_id)) return Error::COMMON_PARAMETER_INVALID;
    call.changed = true;
    call.player.choices.push_back(set->select_reward_id);
    call.player.Send(RewardOf(static_cast<int>(*kind), request.mst_id, 1), "えらんだプレゼント",
                     "ご希望の品をお届けします。");
    return Error::NO_ERROR;
}

}  // namespace

RewardInfo RewardOf(int presentType, int presentId, int count) {
    RewardInfo reward;
    reward.present_type = presentType;
    reward.present_id = presentId;
    reward.value = count;
    return reward;
}

void SendWelcomePresents(const Design& design, Player& player, DateTime now) {
    constexpr int64_t day = 24 * 60 * 60;
    for (const WelcomePresent& row : design.welcome_present) {
        const std::vector<RewardInfo> goods = OpenPack(design, row.mst_pack_id);
        player.Send(goods.empty() ? RewardInfo() : goods.front(), row.title, row.message);
        if (row.days > 0) player.presents.back().limit_date = now.Plus(row.days * day).Text();
    }
}

int WaitingPresents(const Call& call) {
    return static_cast<int>(std::ranges::count_if(call.player.presents, [&](const Player::Present& present) {
        return !present.received && !HasExpired(call, present);
    }));
}

std::vector<SelectReward> OpenChoices(const Call& call) {
    std::vector<SelectReward> sets;
    for (const SelectOffer& offer : call.design.select_offer) {
        const bool isEarned = offer.mst_quest_area_id == 0 || call.player.Rank(offer.mst_quest_area_id) > 0;
        if (!isEarned || std::ranges::count(call.player.choices, offer.select_reward_id)) continue;
        SelectReward& set = sets.emplace_back();
        set.select_reward_id = offer.select_reward_id;
        set.banner_id = offer.banner_id;
        set.mst_list = IntList(offer.mst_list);
    }
    return sets;
}

void AddPresentEndpoints(GameServer& server) {
    server.On<APIPresentList>([](Call& call, const APIPresentList&, ResponsePresentList& reply) {
        reply.user_present_list = Presents(call);
        return Error::NO_ERROR;
    });
    server.On<APIPresentGet>(Receive);
    server.On<APIRewardGet>(Choose);
}
