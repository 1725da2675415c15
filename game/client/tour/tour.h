// Plays the game by itself, through the same touches as a person: on an empty device from the registration through every
// screen, else straight to the home screen. Saves a picture of each. Fails at the first step that does not lead where it
// should.
#pragma once

#include <filesystem>

#include "engine/base/outcome.h"

Outcome TakeTour(const std::filesystem::path& package, const std::filesystem::path& pictures);
