#include "engine/draw/drawable.h"

#include "engine/draw/camera.h"
#include "engine/scene/object.h"

bool Drawable::IsSeenBy(const Camera& camera) const { return camera.Shows(object().layer); }
