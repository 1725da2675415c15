// What a present, a mission or a login bonus gives: what it is called, and where its picture is.
#pragma once

#include <optional>
#include <string>

#include "game/assets/resource_manager.h"
#include "game/data/user/items.h"

struct Reward {
    std::string name;
    ResourceManager::ResourceType folder;
    std::string picture;
    SpritePtr frame;  // of a card

    // None, and a line in the log, when the design tables don't know it.
    static std::optional<Reward> Of(RewardType type, int id);
    static std::string ItemPicture(int mstItemId);  // its name in the folder ItemIcon
};
