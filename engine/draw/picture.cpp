#include "engine/draw/picture.h"

#include <SDL_image.h>

Outcome Picture::SavePng(const std::string& path) const {
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(pixels.data()), width,
                                                              height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
    const bool saved = surface && IMG_SavePNG(surface, path.c_str()) == 0;
    SDL_FreeSurface(surface);
    return saved ? Outcome{} : Outcome::Failed(path + ": " + SDL_GetError());
}
