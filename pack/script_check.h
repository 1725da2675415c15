// Looks through the scripts of the scenarios for what would only show when a player opens them.
#pragma once

#include <filesystem>

#include "engine/base/outcome.h"

// Whether every text is closed, and there is a bundle for each place, figure, voice and sound that a script names. An
// error names the file and its line.
Outcome CheckScripts(const std::filesystem::path& scripts, const std::filesystem::path& bundles);
