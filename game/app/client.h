// Starts the game in the running Game: its settings, what the device keeps, the app package, and the title scene.
#pragma once

#include <filesystem>

#include "engine/base/outcome.h"

Outcome StartClient(const std::filesystem::path& package);
