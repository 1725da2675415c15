#include "game/app/frame/ap_recovery.h"

#include <algorithm>

ApRecovery ApRecovery::Of(int ap, int maxAp, DateTime updated, DateTime now) {
    if (ap >= maxAp) return {};
    const int64_t missing = int64_t{maxAp} - ap, passed = now.SecondsSince(updated);
    return {static_cast<int>(std::clamp<int64_t>(passed / SECONDS_PER_POINT, 0, missing)),
            static_cast<int>(std::max<int64_t>(0, missing * SECONDS_PER_POINT - passed))};
}
