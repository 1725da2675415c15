// Sound effects of the resource server that belong to a motion: fetched ahead, and heard on time or not at all.
#pragma once

#include <string>

class Component;

struct QuickSound {
    static void Load(Component& owner, const std::string& name);  // an empty name is no sound
    static void Play(const std::string& name);
};
