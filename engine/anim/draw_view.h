// A place for sprite animations: those below it are seen by its camera and no other, in points from the middle of the screen.
// Most simply it shares its object with a canvas of that camera.
#pragma once

#include "engine/draw/camera.h"

class DrawView : public Component {
    FIELDS(DrawView, Component, (Ref<Camera>, camera))
};
