// Makes sprites of the pictures in a package. A note beside a picture says what keeps its width when it is stretched, or
// into how many cells a sheet is cut: those are found as "Kit/digits_0", "Kit/digits_1" and so on.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/draw/sprite.h"

class Package;

class PackageSprites {
  public:
    explicit PackageSprites(const Package& package) : package_(package) {}

    SpritePtr Find(std::string_view path);                     // none when there is none
    const std::vector<SpritePtr>& All(std::string_view path);  // of a sheet, in order

  private:
    std::vector<SpritePtr> Read(std::string_view path) const;

    const Package& package_;
    std::map<std::string, std::vector<SpritePtr>, std::less<>> read_;  // by lower-case path
};
