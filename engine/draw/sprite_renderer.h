// Shows a sprite in the world, its pivot on the object, 100 points of it to a unit.
#pragma once

#include "engine/draw/drawable.h"
#include "engine/draw/renderer.h"
#include "engine/draw/sprite.h"

class SpriteRenderer : public Drawable {
    FIELDS(SpriteRenderer, Drawable,
        (SpritePtr, sprite)
        (Color, color)
        (Blend, blend))

    void Draw(Painter& painter) override;
};
