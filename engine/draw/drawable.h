// What can be seen of an object. Cameras draw it when its object's layer is theirs: lower sorting orders first, then what
// is farther away, then by place in the tree.
#pragma once

#include "engine/scene/component.h"

class Camera;
class Painter;

class Drawable : public Component {
    FIELDS(Drawable, Component, (int, sortingOrder))

    // `painter.matrix` is the object's own space; `painter` is as new otherwise.
    virtual void Draw(Painter& painter) = 0;
    virtual bool IsSeenBy(const Camera& camera) const;
    // True for a canvas, which draws everything below its object itself, but for other such canvases.
    virtual bool DrawsSubtree() const { return false; }
};
