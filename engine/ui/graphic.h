// What can be seen on a canvas: pictures and texts. It fills its object's rectangle and, unless it says otherwise, takes
// the touches there, even where it is transparent.
#pragma once

#include "engine/draw/drawable.h"
#include "engine/scene/object.h"

class Graphic : public Drawable {
    FIELDS(Graphic, Drawable,
        (Color, color)
        (bool, takesTouch, true))

    Color tint;  // of the widget that this belongs to, such as of a pressed button; multiplied in

    virtual Vec2 PreferredSize() { return object().Size(); }  // known at once
    virtual Box DrawnBox() { return object().Bounds(); }      // around all that it draws
};
