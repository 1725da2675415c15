// Tells the analytics service what players reach. Desktops have no such service: there it goes to the log.
#pragma once

#include <string_view>

#include "engine/base/log.h"

// The service gives each event a token of six characters. These are for the log.
struct AnalyticsToken {
    static constexpr std::string_view TUTORIAL_END = "tutend";
    static constexpr std::string_view DATA_LINKAGE_COMPLETE = "linked";
};

struct AnalyticsWrapper {
    static void TrackEvent(std::string_view token) { Log::Info("Analytics event \"{}\"", token); }
};
