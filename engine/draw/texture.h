// A picture on the graphics card. It can be made anywhere; the renderer sends it over when it is first drawn. Small ones
// share pages, so that drawing one after the other costs nothing extra.
#pragma once

#include <cstdint>

#include "engine/files/picture.h"

class Texture {
  public:
    // Where the renderer put it. A page is one layer of a stack of equal pictures.
    struct Place {
        unsigned stack = 0;  // 0: not on the card
        int layer = 0;
        int x = 0, y = 0;  // of the upper left pixel in its page
        float pageWidth = 1, pageHeight = 1;
    };

    explicit Texture(Picture picture);
    Texture(int width, int height) : width_(width), height_(height) {}  // for a camera to draw into
    ~Texture();
    Texture(const Texture&) = delete;

    int Width() const { return width_; }
    int Height() const { return height_; }

  private:
    friend class Renderer;
    int width_, height_;
    mutable Picture picture_;  // until it is on the card
    mutable Place place_;
};
