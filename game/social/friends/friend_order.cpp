#include "game/social/friends/friend_order.h"

#include <fmt/format.h>

#include <algorithm>

namespace SortUtil::Friend {

namespace {

int64_t Moment(std::string_view text) {
    if (text == TrnFriendData::LoggedIn) return INT64_MAX;
    const std::optional<DateTime> time = DateTime::Parse(text);
    return time ? time->SecondsSince(DateTime()) : INT64_MIN;
}

int64_t KeyOf(const TrnFriendData& player, int sortType) {
    switch (sortType) {
        case LASTLOGIN: return Moment(player.last_login_timestamp);
        case USERLEVEL: return player.level;
        case REQUESTDAY: return Moment(player.request_datetime);
        default: return 0;
    }
}

}  // namespace

std::vector<TrnFriendData>& Sort(int sortType, int order, std::vector<TrnFriendData>& list) {
    if (sortType >= LASTLOGIN && sortType <= REQUESTDAY)
        std::ranges::sort(list, {}, [sortType](const auto& player) { return KeyOf(player, sortType); });
    if (order == DESC) std::ranges::reverse(list);
    return list;
}

}  // namespace SortUtil::Friend

std::string FormatLastLoginTime(std::string_view timestamp, DateTime now) {
    constexpr const char* loggedIn = "ログイン中";
    constexpr std::pair<int, const char*> units[] = {{86400, "日"}, {3600, "時間"}, {60, "分"}, {1, "秒"}};
    if (timestamp == TrnFriendData::LoggedIn) return loggedIn;
    const std::optional<DateTime> then = DateTime::Parse(timestamp);
    if (!then) return {};
    const int64_t elapsed = now.SecondsSince(*then);
    for (const auto& [seconds, unit] : units)
        if (elapsed >= seconds) return fmt::format("{}{}前", elapsed / seconds, unit);
    return loggedIn;
}
