// Shows the part of the world before its object on a part of the screen. Cameras draw by depth, lowest first.
#pragma once

#include "engine/draw/renderer.h"
#include "engine/scene/component.h"

constexpr float pointsPerUnit = 100;

class Camera : public Component {
  public:
    enum class Kind { Flat, Perspective };
    enum class Clear { Color, Depth, Nothing };

    FIELDS(Camera, Component,
        (Kind, kind)
        (float, halfHeight, 3.2f)     // of what a flat camera sees, in units
        (float, fieldOfView, 60)      // of a perspective one, from bottom to top, in degrees
        (float, near, 0.3f)
        (float, far, 1000)
        (float, aspect)               // width to height; 0 follows the viewport
        (Box, viewport, {0, 0}, {1, 1})  // in fractions of the screen, from its lower left; what lies beyond it is cut
        (float, depth)
        (int, cullingMask, -1)        // one bit for each layer that it shows
        (Clear, clear)
        (Color, background, 0, 0, 0, 1))

    // A picture that it draws into in the place of the screen: a Texture(width, height), which a Sprite can show.
    std::shared_ptr<const Texture> target;

    // The size in pixels of what is drawn to. The program keeps it right.
    static inline Vec2 screen{1136, 640};
    // A part of it, in pixels; all of it where only bars of a pixel or two would be left, which look like a fault.
    static Box WithoutSlivers(Box part);

    float Aspect() const;
    Box PixelViewport() const;
    View GetView() const;
    bool Shows(int layer) const { return cullingMask >> layer & 1; }

    // Pixels from the lower left of the screen; z is the distance before the camera.
    Vec3 ToScreen(Vec3 world) const;
    Vec3 ToWorld(Vec3 screenPoint) const;
};
ENUM_NAMES(Camera::Kind, Flat, Perspective)
ENUM_NAMES(Camera::Clear, Color, Depth, Nothing)
