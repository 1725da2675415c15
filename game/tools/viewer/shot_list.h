// A record for every shot that has been packed, so that nobody keeps a list by hand: of each fighter its actions and then
// what it does by itself, and last the movies.
#pragma once

#include "game/tools/viewer/auto_scene_info.h"
#include "game/tools/viewer/packed_bundles.h"

namespace battle {

std::vector<AutoSceneInfo> ListShots(const PackedBundles& packed);  // once they are loaded

}  // namespace battle
