// The transport speaks English, and of itself: "502 Bad Gateway". That goes to the log; the player reads this in its place.
#pragma once

#include <string>
#include <string_view>

std::string TransportWords(std::string_view error);
