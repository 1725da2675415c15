// The pictures of a package as sprites, each loaded once for as long as somebody shows it. The package's table "sprites"
// tells the borders of those that stretch, and how many sprites of equal width a sheet holds; they are named NAME_0,
// NAME_1 and so on.
#pragma once

#include <map>
#include <string>

#include "engine/draw/sprite.h"

class Package;

class PackageSprites {
  public:
    explicit PackageSprites(const Package& package);

    SpritePtr Find(std::string_view path);  // none when there is no such picture

  private:
    struct Notes {
        Sides border;  // in points
        int cells = 1;
    };
    SpritePtr Load(std::string_view path);
    SpritePtr Cell(std::string_view path);

    const Package& package_;
    std::map<std::string, Notes> notes_;
    std::map<std::string, std::weak_ptr<const Sprite>> known_;
};
