#include "game/app/frame/header_status.h"

#include <fmt/format.h>

#include "engine/scene/game.h"
#include "game/data/common_data.h"
#include "game/data/master/master_tables.h"

void HeaderStatus::Show() {
    const CommonResponse& header = CommonData::_header;
    _level->text = fmt::format("{:03}", header.Level());
    _expGauge->fillAmount = ExpFill(header.Level(), header.Exp());
    _apNow->text = header.ap;
    _jewelCount->text = fmt::format("{}", int64_t{header.PaymentCurrency()} + header.FreeCurrency());
    _coinCount->text = header.tov_coin;

    counting_.Stop();
    const MstUserLevel* level = MstData.mst_user_level.Find(header.Level());
    const auto updated = DateTime::Parse(header.ap_update_datetime),
               now = DateTime::Parse(header.current_datetime);
    if (level) _apMax->text = fmt::format("{}", level->max_ap);
    counting_ = CountDown(level && updated && now ? ApRecovery::Of(header.Ap(), level->max_ap, *updated, *now)
                                                  : ApRecovery{});
}

float HeaderStatus::ExpFill(int level, int exp) {
    const MstUserLevel* here = MstData.mst_user_level.Find(level);
    if (!here) return 0;
    const MstUserLevel* next = MstData.mst_user_level.Find(level + 1);
    if (!next || next->exp <= here->exp) return 1;
    return static_cast<float>(exp - here->exp) / static_cast<float>(next->exp - here->exp);
}

// Real time: a paused battle does not hold AP back.
Routine HeaderStatus::CountDown(ApRecovery recovery) {
    const double begin = Game::Current().RealTime();
    const int full = recovery.secondsToFull;
    int nextPoint = recovery.secondsToPoint;
    while (true) {
        const int passed = static_cast<int>(Game::Current().RealTime() - begin + 0.001);
        for (; nextPoint <= passed && nextPoint <= full && full > 0;
             nextPoint += ApRecovery::SECONDS_PER_POINT)
            _apNow->text = CommonData::_header.ap = fmt::format("{}", CommonData::_header.Ap() + 1);
        recovery.secondsToFull = std::max(0, full - passed);
        _hour->text = fmt::format("{:02}", recovery.Hours());
        _min->text = fmt::format("{:02}", recovery.MinutesOfHour());
        if (recovery.secondsToFull == 0) co_return;
        co_await RealSeconds(1);
    }
}
