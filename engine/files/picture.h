// A picture in memory: rows from the top, four bytes a pixel (red, green, blue, alpha, not multiplied).
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/base/outcome.h"

struct Picture {
    int width = 0;
    int height = 0;
    std::vector<uint8_t> pixels;
};

// Reads PNG and JPEG. May be called from any thread.
Outcome DecodePicture(std::string_view bytes, Picture& picture);
Outcome EncodePng(const Picture& picture, std::string& bytes);
