// Where templates and components find what they name by path: in the bundle of the scene that is shown, then in the
// app package.
#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/outcome.h"

class Package;

Outcome OpenAppPackage(const std::filesystem::path& folderOrZip);

// Decodes the pictures that a scene names while another one is still shown.
void PrepareScene(std::shared_ptr<const Package> bundle);

// Replaces the scene by the one that `text` describes. When that fails, the old scene stays with its bundle.
Outcome LoadSceneFrom(std::shared_ptr<const Package> bundle, const std::string& scene, std::string_view text);
