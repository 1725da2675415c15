// A picture in memory: red, green, blue, alpha, a byte each, from the top row down.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/outcome.h"

struct Picture {
    int width = 0, height = 0;
    std::vector<uint8_t> pixels;

    Picture() = default;
    Picture(int width, int height) : width(width), height(height), pixels(size_t(width) * height * 4) {}
    const uint8_t* At(int x, int y) const { return &pixels[(size_t(y) * width + x) * 4]; }
    uint8_t* At(int x, int y) { return &pixels[(size_t(y) * width + x) * 4]; }

    Outcome SavePng(const std::string& path) const;
};
