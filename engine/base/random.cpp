#include "engine/base/random.h"

#include <random>

Random& Random::Shared() {
    static Random random(std::random_device{}() ^ static_cast<uint64_t>(std::random_device{}()) << 32);
    return random;
}
