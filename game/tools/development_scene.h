// The scenes that are for developers alone. They ship with the app, in Tools/Scenes, need no login, and open only while
// the connect target is Develop.
#pragma once

#include <string>

#include "engine/base/outcome.h"

struct DevelopmentScene {
    // At once, whatever is under way; "Title" leads back to the game. On the way in and on the way out nothing stays but
    // the debug view, so managers begin anew.
    static Outcome Open(const std::string& name);
    // In place of the resource server that the title asks for.
    static void UseResourceServer();
};
