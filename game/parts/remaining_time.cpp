#include "game/parts/remaining_time.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour;

std::pair<int64_t, const char*> InLargestUnit(int64_t seconds) {
    constexpr std::pair<int64_t, const char*> units[] = {{day, "日"}, {hour, "時間"}, {minute, "分"}};
    for (const auto& [length, name] : units)
        if (seconds >= length) return {seconds / length, name};
    return {std::max<int64_t>(seconds, 0), "秒"};
}

}  // namespace

std::optional<std::string> RemainingTimeText(int64_t seconds) {
    if (seconds / day > 365) return std::nullopt;
    const auto [count, unit] = InLargestUnit(seconds);
    return fmt::format("あと{}{}", count, unit);
}

std::string DeadlineText(int64_t seconds) {
    const auto [count, unit] = InLargestUnit(std::min(seconds, 99 * day));
    return fmt::format("残り{:02}{}", count, unit);
}
