// Every draw of a battle, from one source: a seed, or a list of the very numbers to draw.
#pragma once

#include <algorithm>
#include <vector>

#include "engine/base/random.h"

namespace battle {

class BattleRandom {
  public:
    explicit BattleRandom(uint64_t seed) : random_(seed) {}
    // When the list has ended it starts again.
    explicit BattleRandom(std::vector<int> draws) : random_(0), draws_(std::move(draws)) {}

    int Range(int low, int high) {
        return draws_.empty() ? random_.Range(low, high)
                              : std::clamp(NextDraw(), low, std::max(low, high - 1));
    }
    float Range(float low, float high) {
        return draws_.empty() ? random_.Range(low, high)
                              : std::clamp(static_cast<float>(NextDraw()), low, high);
    }

  private:
    int NextDraw() { return draws_[next_++ % draws_.size()]; }

    Random random_;
    std::vector<int> draws_;
    size_t next_ = 0;
};

}  // namespace battle
