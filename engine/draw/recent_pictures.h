// Keeps the pictures that were asked for last, so that who comes back to a screen waits for none of them. Beside those that
// are shown it keeps some 100 MB; beyond that go those that nobody has asked for the longest.
#pragma once

#include <list>
#include <unordered_map>

#include "engine/draw/sprite.h"

class RecentPictures {
  public:
    static constexpr size_t mostBytes = 100 << 20;  // decoded

    static RecentPictures& All();

    void Use(const SpritePtr& sprite);  // any of the sprites of a picture stands for it
    void Forget(const Texture& picture);
    void Clear();

  private:
    std::list<SpritePtr> sprites_;  // one of each picture, the one used last in front
    std::unordered_map<const Texture*, std::list<SpritePtr>::iterator> places_;
};
