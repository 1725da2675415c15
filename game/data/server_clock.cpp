#include "game/data/server_clock.h"

#include <time.h>

#include <optional>

namespace {

// Nobody can set this one, and it goes on while the device sleeps.
int64_t Uptime() {
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return now.tv_sec;
}

struct Told {
    DateTime time;
    int64_t uptime;
};
std::optional<Told> told;

}  // namespace

DateTime ServerClock::Now() { return told ? told->time.Plus(Uptime() - told->uptime) : DateTime::Now(); }
void ServerClock::Set(DateTime now) { told = {now, Uptime()}; }
