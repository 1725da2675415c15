// The layers of a battle's picture, each drawn by a camera of its own. The names of a model's nodes say where they go.
#pragma once

#include <optional>

#include "engine/scene/object.h"

namespace battle {

// As `Object::layer`.
enum RenderLayer {
    DefaultLayer = 0,
    BattleBackgroundFar = 8,
    BattleBackgroundMiddle,
    BattleBackground,
    BattleForward,
    BattleFade,
};
std::optional<RenderLayer> LayerByName(std::string_view name);  // "Default", "BattleForward" ...

// Of all that is drawn at and below `root`.
void SetupLayer(Object& root);
void SetupBackgroundLayers(Object& root);

}  // namespace battle
