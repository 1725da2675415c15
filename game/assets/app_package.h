// The app package as a source of templates and pictures: after opening it, templates and components find what they name.
#pragma once

#include <filesystem>

#include "engine/base/outcome.h"

Outcome OpenAppPackage(const std::filesystem::path& folderOrZip);
