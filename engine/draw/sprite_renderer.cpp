#include "engine/draw/sprite_renderer.h"

#include "engine/draw/camera.h"
#include "engine/draw/painter.h"

void SpriteRenderer::Draw(Painter& painter) {
    if (!sprite) return;
    const Vec2 size = sprite->Size() / pointsPerUnit;
    painter.blend = blend;
    painter.Draw(*sprite, {-(size * sprite->pivot), size}, color);
}
