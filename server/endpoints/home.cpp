// The home screen's summary.
#include "game/api/endpoints/home.h"

#include "server/endpoints/endpoints.h"
#include "server/endpoints/missions.h"
#include "server/endpoints/presents.h"
#include "server/endpoints/shared.h"

namespace {

// Who has played on past midnight is where nothing is lost by a new login.
constexpr std::string_view newDay =
    "日付が変わりました。\nタイトルに戻って、\n今日のログインボーナスを受け取りましょう。";

Error::CodeType Home(Call& call, const APIHome&, ResponseHome& reply) {
    if (IsBonusDue(call)) return call.Refuse(Error::LOGIN_SESSION_TIMEOUT, newDay);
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
    reply.mission_count = ClaimableMissions(call);
    reply.present_count = WaitingPresents(call);
    return Error::NO_ERROR;
}

}  // namespace

void AddHomeEndpoints(GameServer& server) { server.On<APIHome>(Home); }
