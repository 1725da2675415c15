// Starts the game in the running Game: its settings, what the device keeps, the app package, and the title scene, or
// in its place a development scene.
#pragma once

#include <filesystem>
#include <string>

#include "engine/base/outcome.h"
#include "engine/files/picture.h"

Outcome StartClient(const std::filesystem::path& package, const std::string& developmentScene = {});
Picture ClientIcon();  // what stands for the game on the desktop, once it has started
