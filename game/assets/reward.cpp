#include "game/assets/reward.h"

#include "game/data/master/master_tables.h"

std::optional<Reward> Reward::Of(RewardType type, int id) {
    const auto card = [](const auto* known,
                         ResourceManager::IncludeResourceType frame) -> std::optional<Reward> {
        if (!known) return std::nullopt;
        return Reward{known->appellative + known->name, ResourceManager::Icon, "icon_" + known->resource_name,
                      ResourceManager::LoadIncludedResource(frame, known->rarity)};
    };
    if (type == RewardType::TovCard)
        return card(Accessor::Load(MstData.mst_tov_card, id), ResourceManager::ThumbTovCardFrame);
    if (type != RewardType::Item)
        return card(Accessor::Load(MstData.mst_scene_card, id), ResourceManager::ThumbSceneCardFrame);
    const MstItem* item = Accessor::Load(MstData.mst_item, id);
    if (!item) return std::nullopt;
    return Reward{item->name, ResourceManager::ItemIcon, ItemPicture(id)};
}

std::string Reward::ItemPicture(int mstItemId) { return fmt::format("item_{:04}", mstItemId); }
