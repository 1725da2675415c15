// Keeps the sound files of all scores up to date.
#pragma once

#include <filesystem>

#include "engine/base/outcome.h"

// Makes the sounds of every score in `scores` below `output`: "package/..." for the app, "remote/..." for the
// resource server. Scores that did not change are left alone. `made` tells how many sounds were written.
Outcome MakeSounds(const std::filesystem::path& scores, const std::filesystem::path& output, int& made);
