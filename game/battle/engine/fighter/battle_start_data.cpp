#include "game/battle/engine/fighter/battle_start_data.h"

#include <algorithm>

#include "game/data/master/master_tables.h"

namespace battle::team {

PlayerTeamData::PlayerTeamData(const std::vector<TrnDeckData>& deck) {
    for (const TrnDeckData& row : deck) {
        const size_t slot = static_cast<size_t>(row.set_no) - 1;
        if (slot >= Characters.size()) continue;
        Character& character = Characters[slot].emplace();
        character.CharacterID = row.mst_character_id;
        if (!row.tov_card_data.empty()) character.TovCard = {&row.tov_card_data.front()};
        for (size_t i = 0; i < std::min(character.SceneCard.size(), row.scene_card_data.size()); i++)
            character.SceneCard[i] = {&row.scene_card_data[i]};
    }
}

bool PlayerTeamData::IsIllegal() const {
    return FriendIndex < 0 || FriendIndex > SupporterSlot ||
           std::ranges::any_of(Characters, [](const auto& slot) { return slot && slot->IsIllegal(); });
}

EnemyCharacter::EnemyCharacter(const TrnQuestData::EnemyData& enemy) : EnemyData(&enemy) {
    const MstEnemy* master = Accessor::Load(MstData.mst_enemy, enemy.mst_enemy_id);
    if (!master) return;
    CharacterID = master->mst_enemy_id;
    BodyId = master->body_mst_enemy_id;
    if (BodyId > 0) {
        IsBoss = HasParts = master->size >= 1;
        IsParts = !IsBoss;
        if (IsParts) PartsIndex = master->parts_id;
    }
    if (enemy.mst_pack_id != 0) Item = {enemy.mst_pack_id, 1};
    Log::Info("【敵情報設定】ID {} : IsBoss {} : HasParts {} : IsParts {} : PartsId {} : PackID {} ",
              enemy.mst_enemy_id, IsBoss, HasParts, IsParts, master->parts_id, enemy.mst_pack_id);
}

bool EnemyWaveData::HasBoss() const { return std::ranges::any_of(Characters, &EnemyCharacter::IsBoss); }

EnemyTeamData::EnemyTeamData(const TrnQuestData& quest) {
    for (const TrnQuestData::WaveData& wave : quest.wave_data)
        Waves.push_back({{wave.wave_list.begin(), wave.wave_list.end()}});
}

bool EnemyTeamData::HasBoss() const { return std::ranges::any_of(Waves, &EnemyWaveData::HasBoss); }

bool EnemyTeamData::IsIllegal() const {
    return Waves.empty() || std::ranges::any_of(Waves, &EnemyWaveData::IsIllegal);
}

}  // namespace battle::team
