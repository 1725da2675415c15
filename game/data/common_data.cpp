#include "game/data/common_data.h"

#include "game/data/server_clock.h"

bool CommonData::UpdateHeader(const CommonResponse& newer) {
    bool hasTold = false;
    for (const Field& field : CommonResponse::Type().fields) {
        const std::string& text = *static_cast<const std::string*>(field.In(&newer));
        if (text.empty()) continue;
        *static_cast<std::string*>(field.In(&_header)) = text;
        hasTold = true;
    }
    if (const std::optional<DateTime> now = DateTime::Parse(newer.current_datetime)) ServerClock::Set(*now);
    return hasTold;
}

void CommonResponse::AfterRead() { CommonData::UpdateHeader(*this); }
void TrnLeaderData::AfterRead() { CommonData::_leaderData = *this; }
