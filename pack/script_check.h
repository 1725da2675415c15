// Looks through the scripts of the scenarios for what would only show when a player opens them.
#pragma once

#include <filesystem>
#include <set>
#include <string>

#include "engine/base/outcome.h"

// Whether there is a text to read, each begins and ends as the game expects, every label belongs to a choice, and there is
// a bundle for each place, figure, voice, sound and piece of music that a script names. An error names the file and its
// line. Scripts whose names, in lower case, are not among `names` may be unfinished.
Outcome CheckScripts(const std::filesystem::path& scripts, const std::set<std::string>& names,
                     const std::set<std::string>& bundles);
