// The home screen's summary, missions and the present box.
#include "game/api/endpoints/home.h"

#include <algorithm>

#include "server/endpoints/endpoints.h"
#include "server/endpoints/shared.h"

namespace {

constexpr std::string_view noEnd = "2999-12-31 23:59:59";
enum MissionType { MAIN = 1, DAILY, EVENT, EVENT_DAILY };
enum ClearStatus { OPEN, CLAIMABLE, CLAIMED };

int IdOf(const MstMission& master) { return master.mst_mission_id; }
int IdOf(const MstMissionRotation& master) { return master.mst_mission_rotation_id; }

template <class Master>
constexpr bool isDaily = std::is_same_v<Master, MstMissionRotation>;

template <class Master>
int CountOf(const Player& player, const Master& master) {
    return std::min(master.target_value,
                    player.Times(static_cast<Deed>(master.target_type), isDaily<Master>));
}

template <class Master>
ClearStatus StatusOf(const Player& player, const Master& master) {
    const std::vector<int>& claimed = isDaily<Master> ? player.daily_missions : player.missions;
    if (std::ranges::find(claimed, IdOf(master)) != claimed.end()) return CLAIMED;
    return CountOf(player, master) >= master.target_value ? CLAIMABLE : OPEN;
}

template <class Master>
Mission Describe(const Call& call, const Master& master) {
    Mission mission;
    mission.mst_mission_id = IdOf(master);
    mission.title = master.title;
    mission.flavor_text = master.description;
    mission.target_count = master.target_value;
    mission.count = CountOf(call.player, master);
    mission.end_datetime = isDaily<Master> ? call.now.Text().substr(0, 10) + " 23:59:59" : std::string(noEnd);
    for (const RewardInfo& reward : OpenPack(call.design, master.mst_pack_id)) {
        mission.present_type = reward.present_type;
        mission.present_id = reward.present_id;
        mission.present_num = reward.value;
    }
    mission.clear_status = StatusOf(call.player, master);
    return mission;
}

void ListMissions(Call& call, ResponseMissionList& reply) {
    call.player.StartDay(call.now);
    for (const MstMission& master : call.design.mst_mission)
        reply.user_mission_list.push_back(Describe(call, master));
    for (const MstMissionRotation& master : call.design.mst_mission_rotation)
        reply.user_mission_rotation_list.push_back(Describe(call, master));
}

TrnPresentData Describe(const Player::Present& present) {
    TrnPresentData row;
    row.user_present_id = present.id;
    row.present_type = present.present_type;
    row.present_id = present.present_id;
    row.title = present.title;
    row.message = present.message;
    row.limit_date = noEnd;
    row.active_flg = !present.received;
    return row;
}

std::vector<TrnPresentData> Presents(const Player& player) {
    std::vector<TrnPresentData> rows;
    for (auto present = player.presents.rbegin(); present != player.presents.rend(); ++present)
        rows.push_back(Describe(*present));
    return rows;
}

Error::CodeType Home(Call& call, const APIHome&, ResponseHome& reply) {
    reply.leader_data = Leader(call);
    for (const MstBanner& banner : call.design.mst_banner) {
        TrnBannerData& row = reply.bannar_list.emplace_back();
        row.mst_banner_id = banner.mst_banner_id;
        row.move_page = banner.move_page;
        row.sort_no = banner.sort_no;
    }
    // The strip turns round: it shows the first once more behind the last.
    if (!reply.bannar_list.empty()) reply.bannar_list.push_back(TrnBannerData(reply.bannar_list.front()));
    reply.info_count = static_cast<int>(call.design.mst_information.size());
    call.player.StartDay(call.now);
    for (const MstMission& master : call.design.mst_mission)
        reply.mission_count += StatusOf(call.player, master) == CLAIMABLE;
    for (const MstMissionRotation& master : call.design.mst_mission_rotation)
        reply.mission_count += StatusOf(call.player, master) == CLAIMABLE;
    reply.present_count =
        static_cast<int>(std::ranges::count(call.player.presents, 0, &Player::Present::received));
    return Error::NO_ERROR;
}

Error::CodeType Claim(Call& call, const APIMissionReward& request, ResponseMissionReward& reply) {
    ResponseMissionList before;
    ListMissions(call, before);
    const bool daily = request.mission_type == DAILY;
    std::vector<int>& claimed = daily ? call.player.daily_missions : call.player.missions;
    int count = 0;
    for (const Mission& mission : daily ? before.user_mission_rotation_list : before.user_mission_list) {
        const bool asked = request.get_type == 1 || mission.mst_mission_id == request.mission_id;
        if (request.mission_type > DAILY || !asked || mission.clear_status != CLAIMABLE) continue;
        call.changed = true;
        count++;
        claimed.push_back(mission.mst_mission_id);
        RewardInfo reward;
        reward.present_type = mission.present_type;
        reward.present_id = mission.present_id;
        reward.value = mission.present_num;
        if (call.player.HasRoomFor(reward))
            call.player.Give(call.design, reward);
        else
            call.player.Send(reward, mission.title, "ミッションの報酬です。");
    }
    if (count == 0) return Error::MISSION_UPDATE_ERROR_USER_CLEAR;
    ListMissions(call, reply);
    return Error::NO_ERROR;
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
        if (!asked || present.received) continue;
        RewardInfo reward;
        reward.present_type = present.present_type;
        reward.present_id = present.present_id;
        reward.value = present.count;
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
    reply.user_present_list = Presents(call.player);
    return Error::NO_ERROR;
}

}  // namespace

void AddHomeEndpoints(GameServer& server) {
    server.On<APIHome>(Home);
    server.On<APIMissionList>([](Call& call, const APIMissionList&, ResponseMissionList& reply) {
        ListMissions(call, reply);
        return Error::NO_ERROR;
    });
    server.On<APIMissionReward>(Claim);
    server.On<APIPresentList>([](Call& call, const APIPresentList&, ResponsePresentList& reply) {
        reply.user_present_list = Presents(call.player);
        return Error::NO_ERROR;
    });
    server.On<APIPresentGet>(Receive);
}
