// Which model a fighter is shown with, and which pictures. What loads them and what shows them both ask here.
#pragma once

#include "game/data/master/cards.h"
#include "game/data/master/quests.h"

namespace battle {

// Where a design names none, its own id stands in.
struct FighterLooks {
    int model, texture;

    explicit FighterLooks(const MstTov& unit)
        : FighterLooks(unit.model_id, unit.texture_id, unit.mst_tov_id) {}
    explicit FighterLooks(const MstEnemy& enemy)
        : FighterLooks(enemy.model_id, enemy.texture_id, enemy.mst_enemy_id) {}

  private:
    FighterLooks(int model, int texture, int own)
        : model(model > 0 ? model : own), texture(texture > 0 ? texture : own) {}
};

}  // namespace battle
