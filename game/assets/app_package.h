// Where templates and components find what they name by path: in the bundle of the scene that is shown, then in the
// app package.
#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/outcome.h"

class Package;

Outcome OpenAppPackage(const std::filesystem::path& folder);

// Decode the pictures that are named there on other threads (`ArePicturesReady`): of a scene while another one is still
// shown, and of a template before it is created.
void PrepareScene(std::shared_ptr<const Package> bundle);
void PrepareTemplate(std::string_view path);

// Replaces the scene by the one that `text` describes. When that fails, the old scene stays with its bundle.
Outcome LoadSceneFrom(std::shared_ptr<const Package> bundle, const std::string& scene, std::string_view text);
