// A page's text as it is typed: one stroke a character. Those of a tagged run each get the run's tags, so that the text
// is well formed after every stroke.
#pragma once

#include <string>
#include <string_view>
#include <vector>

struct Stroke {
    std::string text;
    int reached = 0;  // the sounds up to this place in the untagged text are due; runs take no room in it
};

std::vector<Stroke> AnalyticsRichText(std::string_view text);
