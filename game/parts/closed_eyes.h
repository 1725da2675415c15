// The closed eyes for a character's large face. Put them into the template "Common/Parts/Blink", above the face.
#pragma once

#include <fmt/format.h>

#include "engine/draw/sprite.h"

inline SpritePtr ClosedEyes(int characterId, int faceId) {
    constexpr int angry = 3, beaming = 5;  // the first stares, and the second has closed eyes anyway
    if (faceId == angry || faceId == beaming) return nullptr;
    return Sprite::Find(fmt::format("Communication/Sprites/Eyes/{:03}", characterId));
}
