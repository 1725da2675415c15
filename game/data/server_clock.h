// The one clock for all deadlines: the server's, as its last reply told it, so that no offer depends on how a device is set.
// Until a reply has come it is the device's own.
#pragma once

#include "engine/base/date_time.h"

struct ServerClock {
    static DateTime Now();
    static void Set(DateTime now);
};
