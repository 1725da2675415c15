// Everything that a move has besides its puppet's poses: camera, light, effects, projectiles and sounds.
#pragma once

#include "pack/models/model_file.h"
#include "pack/models/performance.h"

namespace models {

// Adds the camera, which stands at `x`, and places the background. `side` -1 mirrors the views. A shot built at another
// `size` looks the same, since its background and its views grow with it.
void AddCamera(ModelFile& file, const Performance& performance, float x, float side, float size = 1);

// Adds effects, projectiles, sounds and sprite animations below `parent`. `targets` are the positions of the targets.
void AddCues(ModelFile& file, const std::string& parent, const Performance& performance,
             const std::vector<float>& targets = {});

}  // namespace models
