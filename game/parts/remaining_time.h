// How long something still lasts, in the largest unit that is left of it: days, hours, minutes or seconds.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

// Of an offer: "あと5日". None for more than a year.
std::optional<std::string> RemainingTimeText(int64_t seconds);

// Of a mission or a present, always with two digits: "残り05日".
std::string DeadlineText(int64_t seconds);
