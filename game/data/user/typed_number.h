// What a player types where a number is asked for: a room's name or password, or a friend's id.
#pragma once

#include <string>
#include <string_view>

// Wide digits and blanks, as Japanese keyboards write them, as plain ones.
std::string PlainDigits(std::string_view typed);
