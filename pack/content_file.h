// The files of content/, as people write them. Everything that the pack tool reads of them comes through here.
#pragma once

#include <filesystem>
#include <string>

#include "engine/base/outcome.h"

// Texts lose the byte order mark that spreadsheets put before them, and the line ends of Windows. JSON is checked, and an
// error names the line.
Outcome ReadContent(const std::filesystem::path& file, std::string& bytes);
