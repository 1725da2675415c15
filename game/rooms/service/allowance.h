// How much of one sender is taken: so many messages a second, and what he leaves unused is saved up to a limit.
#pragma once

#include <algorithm>

class Allowance {
  public:
    struct Rate {
        double perSecond, mostSaved;
    };

    bool Take(Rate rate, double now) {
        const double paidUntil = std::max(paidUntil_, now) + 1 / rate.perSecond;
        if (paidUntil > now + rate.mostSaved / rate.perSecond) return false;
        paidUntil_ = paidUntil;
        return true;
    }
    bool IsWhole(double now) const { return paidUntil_ <= now; }

  private:
    double paidUntil_ = 0;
};
