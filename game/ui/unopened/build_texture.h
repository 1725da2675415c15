// Makes pictures from others.
#pragma once

#include <map>
#include <memory>

#include "engine/files/picture.h"

class BuildTexture {
  public:
    using PicturePtr = std::shared_ptr<const Picture>;

    // White, with the softened alpha of `tex`: a glow or a shadow. `sig` is the width of the blur in pixels. With
    // `isCache`, the first result for a picture is kept and given again, whatever `sig` is then.
    static PicturePtr CreateBlurTexture(const PicturePtr& tex, float sig, bool isCache);
    static void Release() { _textureCache.clear(); }

  private:
    static inline std::map<PicturePtr, PicturePtr> _textureCache;
};
