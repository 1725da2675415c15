// The base of components that are for developers alone. A template that holds one does not load unless they are allowed,
// wherever it comes from.
#pragma once

#include "engine/scene/component.h"

class DeveloperTool : public Component {
    FIELDS(DeveloperTool, Component, )

    static inline bool allowed = false;
};
