#include "game/app/frame/ap_recovery.h"

ApRecovery ApRecovery::Of(int ap, int maxAp, DateTime updated, DateTime now) {
    if (ap >= maxAp) return {};
    const int64_t left = updated.Plus(int64_t(maxAp - ap) * SECONDS_PER_POINT).SecondsSince(now);
    if (left <= 0) return {};
    // Right after spending from full AP the first point is a whole wait away.
    const int toPoint = static_cast<int>(left % SECONDS_PER_POINT);
    return {static_cast<int>(left), toPoint == 0 ? SECONDS_PER_POINT : toPoint};
}
