// For tests that draw nothing. While one lives, a picture that is read gets its size and takes its memory, but has no
// pixels: to fill them in is most of what such a test would cost.
#pragma once

#include <atomic>

struct BlankPictures {
    static inline std::atomic<int> wanted = 0;

    BlankPictures() { wanted++; }
    ~BlankPictures() { wanted--; }
    BlankPictures(const BlankPictures&) = delete;
};
