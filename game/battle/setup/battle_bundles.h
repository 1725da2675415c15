// Which bundles a battle needs of the resource server, and under which keys their assets are kept.
#pragma once

#include <string>
#include <vector>

#include "game/battle/engine/fighter/battle_start_data.h"

namespace battle {

struct BattleBundle {
    enum Kind { Text, EncryptedPicture, Template, Clip, Material, Texture };

    std::string name;
    Kind kind = Text;
    std::string prefix = name;  // of the keys
    // Below 0 the prefix is the key of the one asset. Otherwise so many of each asset's folders and its name follow.
    int pathCount = -1;
};

enum class Side { Chara, Enemy };

// A model's effects, clips, templates, materials, settings and textures.
std::vector<BattleBundle> ModelBundles(Side side, int modelId, int textureId);

// Everything for one battle; what two fighters share is named twice.
class BattleBundles {
  public:
    // The others of the team are fetched when they enter the field.
    static constexpr size_t ModelsAtStart = 3;

    std::vector<BattleBundle> bundles;
    std::vector<int> teamModels;  // that are among them

    BattleBundles(const team::PlayerTeamData& team, const team::EnemyTeamData& enemies,
                  const std::string& background);

  private:
    void AddMember(const team::Character& member);
    void AddWeapons(const std::string& weaponIds, int evolutionLevel, int textureId);
    void AddEnemy(const team::EnemyCharacter& enemy);
    void AddCutin(const std::string& resourceName);
    void AddPicture(std::string_view name);
    void AddModel(Side side, int modelId, int textureId);
};

}  // namespace battle
