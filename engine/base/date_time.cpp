#include "engine/base/date_time.h"

#include <fmt/format.h>

#include <chrono>
#include <ctime>

using namespace std::chrono;

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second) {
    const year_month_day date{std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                              std::chrono::day(static_cast<unsigned>(day))};
    seconds_ = sys_days(date).time_since_epoch() / seconds(1) + hour * 3600 + minute * 60 + second;
}

DateTime DateTime::Now() {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return {local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, local.tm_hour, local.tm_min, local.tm_sec};
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
    static constexpr std::string_view form = "0000-00-00 00:00:00";
    if (text.size() != form.size()) return {};
    for (size_t i = 0; i < form.size(); i++) {
        const bool digit = text[i] >= '0' && text[i] <= '9';
        if (form[i] == '0' ? !digit : text[i] != form[i]) return {};
    }
    const auto number = [&](size_t at, size_t length) {
        int value = 0;
        for (char c : text.substr(at, length)) value = value * 10 + (c - '0');
        return value;
    };
    const int month = number(5, 2), day = number(8, 2);
    const int hour = number(11, 2), minute = number(14, 2), second = number(17, 2);
    const year_month_day date{std::chrono::year(number(0, 4)),
                              std::chrono::month(static_cast<unsigned>(month)),
                              std::chrono::day(static_cast<unsigned>(day))};
    if (!date.ok() || hour > 23 || minute > 59 || second > 59) return {};
    return DateTime(number(0, 4), month, day, hour, minute, second);
}

namespace {

year_month_day DateOf(int64_t secondsSinceEpoch) {
    return floor<days>(sys_seconds(seconds(secondsSinceEpoch)));
}

}  // namespace

int DateTime::Year() const { return static_cast<int>(DateOf(seconds_).year()); }
int DateTime::Month() const { return static_cast<int>(static_cast<unsigned>(DateOf(seconds_).month())); }
int DateTime::Day() const { return static_cast<int>(static_cast<unsigned>(DateOf(seconds_).day())); }

std::string DateTime::Text() const {
    return fmt::format("{:04}-{:02}-{:02} {:02}:{:02}:{:02}", Year(), Month(), Day(), Hour(), Minute(),
                       SecondOfDay() % 60);
}
