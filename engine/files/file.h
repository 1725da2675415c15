// Whole files, read and written at once.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>

#include "engine/base/outcome.h"

Outcome ReadFile(const std::filesystem::path& file, std::string& bytes);

// Either all of it is there afterwards or the file is as it was. Of several writers the last one wins. A process that is
// killed leaves its unfinished copy beside the file, named FILE.XXXXXX; as long as it is written, it is locked.
Outcome WriteFile(const std::filesystem::path& file, std::string_view bytes);

// The checksum by which bundles are told apart.
uint32_t Crc32(std::string_view bytes);
