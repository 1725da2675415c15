// An authored effect: sprays of pictures that are born, fly, turn, grow and fade. Lengths are units, times seconds, angles
// degrees counter-clockwise from the right. Where two numbers stand for one, each particle draws its own between them.
//
//     { "sprays": [ { "picture": "Effect/Sprites/shard", "count": 8, "life": [0.3, 0.5], "size": [0.4, 0.8],
//                     "angle": [0, 360], "speed": [10, 20], "drag": 5, "gravity": [0, -12], "spin": [-400, 400],
//                     "grow": [[0.6, 1], [1, 0]], "alpha": [[0.5, 1], [1, 0]], "color": "#FFE7A3", "blend": "Add" } ] }
//
// Curves run over a particle's life, from 0 to 1. Where a particle is follows from its age alone, so an effect looks the
// same at any frame rate and costs nothing while nobody sees it.
#pragma once

#include "engine/anim/curve.h"
#include "engine/draw/renderer.h"
#include "engine/draw/sprite.h"

// One number, or the two ends of a range.
struct Spread {
    float low = 0, high = low;

    static const TypeInfo& Type();
};

struct ParticleSpray : Record {
    FIELDS(ParticleSpray, Record,
        (SpritePtr, picture)
        (Blend, blend)
        (Color, color)
        (int, count, 1)
        (float, delay)
        (float, over)  // births are spread evenly over so long
        (bool, loop)   // each is born anew when the longest life has passed; "over" is that time
        (bool, warm)   // a loop that has always been running
        (Spread, life, 1)
        (Vec3, at)
        (Vec3, area)      // width, height and depth of the box around `at` in which they are born
        (Spread, angle)   // of the flight; the particles share the range evenly
        (Spread, radius)  // how far along that way they begin
        (Spread, speed)
        (float, drag)  // speed falls to a third in 1 / drag
        (Vec2, gravity)
        (Vec2, sway)       // how far they wander to and fro, once in a life
        (Spread, size, 1)  // the picture's width
        (Spread, turn)
        (Spread, spin)
        (bool, aligned)  // turned the way they were thrown
        (Curve, grow)    // one factor, or one for the width and one for the height
        (Curve, alpha))

    float Period() const { return std::max(life.high, 0.001f); }
};

struct ParticleEffect : Record {
    FIELDS(ParticleEffect, Record, (std::vector<ParticleSpray>, sprays))  // drawn in this order

    std::string Prepare();  // tells what is wrong
    float Length() const;   // infinite when a spray loops
};
