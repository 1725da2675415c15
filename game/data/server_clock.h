// The one clock for all deadlines: the server's, as its last reply told it, so that no offer depends on how a device is set.
// Until a reply has come it is the device's own.
#pragma once

#include "engine/base/date_time.h"

constexpr const char* NON_LIMIT_TIME = "2999-12-31 23:59:59";  // the deadline of what has none

struct ServerClock {
    static DateTime Now();
    static void Set(DateTime now);
};
