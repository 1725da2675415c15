// Shields, stats and hits are whole numbers. Odd data may ask for any size; they stop where the sum of four of them still
// fits.
#pragma once

#include <algorithm>

inline constexpr int AmountMax = 500'000'000;

inline int Limit(float amount) {  // towards zero
    if (!(amount > -AmountMax)) return -AmountMax;
    return amount < AmountMax ? static_cast<int>(amount) : AmountMax;
}
inline int Limit(int amount) { return std::clamp(amount, -AmountMax, AmountMax); }
inline int RoundUp(float amount) {
    const int whole = Limit(amount);
    return whole + (static_cast<float>(whole) < amount && whole < AmountMax);
}
