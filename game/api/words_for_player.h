// What the player reads in place of an error of the transport, which speaks English and of itself: "502 Bad Gateway".
#pragma once

#include <string>
#include <string_view>

std::string WordsForPlayer(std::string_view transportError);
