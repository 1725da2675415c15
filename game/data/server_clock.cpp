#include "game/data/server_clock.h"

#include <time.h>

#include <optional>

namespace {

// Nobody can set this one, and it goes on while the device sleeps.
double Uptime() {
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) / 1e9;
}

struct Told {
    DateTime time;
    double uptime;
};
std::optional<Told> told;

}  // namespace

// Never ahead of the server's: what is asked for as a day begins must not come before it there.
DateTime ServerClock::Now() {
    return told ? told->time.Plus(static_cast<int64_t>(Uptime() - told->uptime)) : DateTime::Now();
}

void ServerClock::Set(DateTime now) { told = {now, Uptime()}; }
