// The home screen's summary, and missions.
#include "game/api/endpoints/home.h"

#include <algorithm>

#include "server/endpoints/endpoints.h"
#include "server/endpoints/presents.h"
#include "server/endpoints/shared.h"

namespace {

// In the order of their `mission_type`, which begins with 1.
constexpr struct Kind {
    std::vector<Mission> ResponseMissionList::* list;
    std::vector<int> Player::* claimed;
    bool isDaily;
} kinds[] = {{&ResponseMissionList::user_mission_list, &Player::missions, false},
             {&ResponseMissionList::user_mission_rotation_list, &Player::daily_missions, true},
             {&ResponseMissionList::user_event_mission_list, &Player::event_missions, false},
             {&ResponseMissionList::user_event_mission_rotation_list, &Player::daily_event_missions, true}};

Mission Describe(const Call& call, const Kind& kind, const auto& master) {
    Mission mission;
    mission.mst_mission_id = master.PrimaryKey();
    mission.title = master.title;
    mission.flavor_text = master.description;
    mission.target_count = master.target_value;
    mission.count =
        std::min(master.target_value, call.player.Times(static_cast<Deed>(master.target_type), kind.isDaily));
    mission.end_datetime = kind.isDaily ? call.now.Text().substr(0, 10) + " 23:59:59" : NON_LIMIT_TIME;
    for (const RewardInfo& reward : OpenPack(call.design, master.mst_pack_id)) {
        mission.present_type = reward.present_type;
        mission.present_id = reward.present_id;
        mission.present_num = reward.value;
    }
    mission.clear_status = std::ranges::count(call.player.*kind.claimed, mission.mst_mission_id)
                               ? Mission::CLAIMED
                           : mission.count >= mission.target_count ? Mission::CLAIMABLE
                                                                   : Mission::OPEN;
    return mission;
}

// What can be claimed stands first, what has been claimed last.
void ListMissions(Call& call, ResponseMissionList& reply) {
    call.player.StartDay(call.now);
    const auto list = [&](const Kind& kind, const auto& masters) {
        for (const auto& master : masters) (reply.*kind.list).push_back(Describe(call, kind, master));
        std::ranges::sort(reply.*kind.list, {}, [](const Mission& mission) {
            return std::tuple(mission.clear_status != Mission::CLAIMABLE, mission.clear_status,
                              mission.mst_mission_id);
        });
    };
    list(kinds[0], call.design.mst_mission);
    list(kinds[1], call.design.mst_mission_rotation);
    list(kinds[2], call.design.mst_event_mission);
    list(kinds[3], call.design.mst_event_mission_rotation);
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
    ResponseMissionList missions;
    ListMissions(call, missions);
    for (const Kind& kind : kinds)
        reply.mission_count += static_cast<int>(
            std::ranges::count(missions.*kind.list, Mission::CLAIMABLE, &Mission::clear_status));
    reply.present_count = WaitingPresents(call);
    return Error::NO_ERROR;
}

Error::CodeType Claim(Call& call, const APIMissionReward& request, ResponseMissionReward& reply) {
    if (request.mission_type < 1 || request.mission_type > std::ssize(kinds))
        return Error::MISSION_UPDATE_ERROR_USER_CLEAR;
    const Kind& kind = kinds[request.mission_type - 1];
    ResponseMissionList before;
    ListMissions(call, before);
    int count = 0;
    for (const Mission& mission : before.*kind.list) {
        const bool asked = request.get_type == 1 || mission.mst_mission_id == request.mission_id;
        if (!asked || mission.clear_status != Mission::CLAIMABLE) continue;
        call.changed = true;
        count++;
        (call.player.*kind.claimed).push_back(mission.mst_mission_id);
        const RewardInfo reward = RewardOf(mission.present_type, mission.present_id, mission.present_num);
        if (call.player.HasRoomFor(reward))
            call.player.Give(call.design, reward);
        else
            call.player.Send(reward, mission.title, "ミッションの報酬です。");
    }
    if (count == 0) return Error::MISSION_UPDATE_ERROR_USER_CLEAR;
    ListMissions(call, reply);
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
}
