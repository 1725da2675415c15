// For tests that draw nothing. While an object of this class exists, pictures that are read get their size and memory
// but no pixels, since decoding would take most of such a test's time.
#pragma once

#include <atomic>

struct BlankPictures {
    static inline std::atomic<int> wanted = 0;

    BlankPictures() { wanted++; }
    ~BlankPictures() { wanted--; }
    BlankPictures(const BlankPictures&) = delete;
};
