// How AP comes back: one point every three minutes, counted from the moment at which the last one came.
#pragma once

#include "engine/base/date_time.h"

struct ApRecovery {
    static constexpr int SECONDS_PER_POINT = 180;

    int points = 0;         // that have come back by now
    int secondsToFull = 0;  // 0: full

    static ApRecovery Of(int ap, int maxAp, DateTime updated, DateTime now);

    // What the header shows: a minute that has begun counts whole.
    int Hours() const { return Minutes() / 60 % 24; }
    int MinutesOfHour() const { return Minutes() % 60; }

  private:
    int Minutes() const { return (secondsToFull + 59) / 60; }
};
