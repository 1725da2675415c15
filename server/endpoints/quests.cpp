// Story quests: the map, starts with their waves, continues, results with their rewards, and skips.
#include "game/api/endpoints/quests.h"

#include <algorithm>
#include <set>

#include "engine/base/random.h"
#include "game/api/endpoints/scenarios.h"
#include "server/endpoints/endpoints.h"
#include "server/endpoints/shared.h"

namespace {

constexpr int supporterSlot = 6;

// An area is reached when the one before it was cleared.
bool IsReached(const Player& player, const MstQuestArea& area) {
    return area.before_mst_quest_area_id == 0 || player.Rank(area.before_mst_quest_area_id) > 0;
}

const MstQuestArea* ReachedArea(const Call& call, int mapId, int areaId) {
    const MstQuestArea* area = call.design.mst_quest_area.Find(areaId);
    return area && area->mst_quest_map_id == mapId && IsReached(call.player, *area) ? area : nullptr;
}

// One of the rows that share the group's id, drawn by their weights.
const MstEnemyGroup* Draw(const Design& design, int groupId) {
    int all = 0;
    for (const MstEnemyGroup& row : design.mst_enemy_group)
        if (row.mst_enemy_group_id == groupId) all += row.lot;
    int ticket = Random::Shared().Range(0, all);
    for (const MstEnemyGroup& row : design.mst_enemy_group)
        if (row.mst_enemy_group_id == groupId && (ticket -= row.lot) < 0) return &row;
    return nullptr;
}

TrnQuestData::EnemyData MakeEnemy(const Design& design, const MstEnemy& master, const MstEnemyGroup& group) {
    const auto grown = [&group](int value) { return value + value * 12 * (group.level - 1) / 100; };
    TrnQuestData::EnemyData enemy;
    enemy.mst_enemy_id = master.mst_enemy_id;
    enemy.hp = grown(master.hp);
    enemy.attack = grown(master.attack);
    enemy.defense = grown(master.defense);
    enemy.agility = master.agility;
    enemy.ability_list = AbilityValues(design, master.mst_ability_id, 0);
    return enemy;
}

// What the enemies carry is drawn now, so that the battle can show it falling.
std::vector<TrnQuestData::WaveData> MakeWaves(const Design& design, const MstQuestArea& area,
                                              std::vector<RewardInfo>& drops) {
    std::vector<TrnQuestData::WaveData> waves;
    const MstQuestSetting* setting =
        design.mst_quest_setting.Find(area.mst_quest_map_id, area.mst_quest_area_id);
    for (const int waveId : IntList(setting ? setting->mst_enemy_wave_ids : "")) {
        const MstEnemyWave* master = design.mst_enemy_wave.Find(waveId);
        TrnQuestData::WaveData& wave = waves.emplace_back();
        wave.mst_enemy_wave_id = waveId;
        for (const int groupId : IntList(master ? master->mst_enemy_group_ids : "")) {
            const MstEnemyGroup* group = Draw(design, groupId);
            const MstEnemy* enemy = group ? design.mst_enemy.Find(group->mst_enemy_id) : nullptr;
            if (!enemy) continue;
            wave.wave_list.push_back(MakeEnemy(design, *enemy, *group));
            const std::vector<RewardInfo> carried = OpenPack(design, group->mst_pack_id);
            if (!carried.empty()) wave.wave_list.back().mst_pack_id = group->mst_pack_id;
            drops.insert(drops.end(), carried.begin(), carried.end());
        }
    }
    return waves;
}

TrnQuestData Describe(const Call& call, const MstQuestArea& area) {
    TrnQuestData quest;
    quest.mst_quest_map_id = area.mst_quest_map_id;
    quest.mst_quest_area_id = area.mst_quest_area_id;
    quest.quest_area_clear_rank = call.player.Rank(area.mst_quest_area_id);
    std::set<int> enemies;
    std::vector<RewardInfo> unused;
    for (const TrnQuestData::WaveData& wave : MakeWaves(call.design, area, unused))
        for (const TrnQuestData::EnemyData& enemy : wave.wave_list) enemies.insert(enemy.mst_enemy_id);
    quest.enemy_list.assign(enemies.begin(), enemies.end());

    const MstQuestSetting* setting =
        call.design.mst_quest_setting.Find(area.mst_quest_map_id, area.mst_quest_area_id);
    for (const MstPack& row : call.design.mst_pack) {
        const bool first = quest.quest_area_clear_rank == 0 && row.mst_pack_id == area.mst_pack_id;
        if (!first && (!setting || row.mst_pack_id != setting->mst_pack_id)) continue;
        quest.reward_list.emplace_back();
        quest.reward_list.back().present_type = row.present_type;
        quest.reward_list.back().present_id = row.present_id;
        quest.reward_list.back().value = row.value;
    }
    return quest;
}

TrnDeckData Supporter(const Design& design, const OtherPlayer& other) {
    TrnDeckData row;
    row.set_no = supporterSlot;
    TrnTovCardData& card = row.tov_card_data.emplace_back();
    card.mst_tov_card_id = other.mst_tov_card_id;
    card.level = other.card_level;
    Refresh(design, card);
    row.mst_character_id = design.mst_tov_card.Find(other.mst_tov_card_id)->mst_character_id;
    if (other.mst_scene_card_id != 0) {
        TrnSceneCardData& scene = row.scene_card_data.emplace_back();
        scene.mst_scene_card_id = other.mst_scene_card_id;
        scene.level = other.card_level / 2 + 1;
        Refresh(design, scene);
    }
    return row;
}

std::vector<TrnDeckData> Fighters(Player& player, int deckId) {
    std::vector<TrnDeckData> rows;
    for (const TrnDeckData& place : player.decks) {
        const TrnTovCardData* card = player.TovCard(place.user_tov_card_id);
        if (place.deck_id != deckId || place.set_no == 0 || !card) continue;
        TrnDeckData& row = rows.emplace_back(place);
        row.communication_point = player.BondWith(place.mst_character_id);
        row.tov_card_data.push_back(*card);
        for (const int id :
             {place.user_scene_card_id_1, place.user_scene_card_id_2, place.user_scene_card_id_3})
            if (const TrnSceneCardData* scene = player.SceneCard(id)) row.scene_card_data.push_back(*scene);
    }
    std::ranges::sort(rows, {}, &TrnDeckData::set_no);
    return rows;
}

Error::CodeType ShowMap(Call& call, const APIQuestMap& request, ResponseQuestMap& reply) {
    for (const MstQuestArea& area : call.design.mst_quest_area)
        if (IsReached(call.player, area))
            reply.open_max_map_id = std::max(reply.open_max_map_id, area.mst_quest_map_id);
    const int mapId = request.mst_quest_map_id == 0 ? reply.open_max_map_id : request.mst_quest_map_id;
    if (mapId < 1 || mapId > reply.open_max_map_id) return Error::COMMON_MST_NOT_FOUND;
    for (const MstQuestArea& area : call.design.mst_quest_area)
        if (area.mst_quest_map_id == mapId && IsReached(call.player, area))
            reply.quest_data.push_back(Describe(call, area));
    reply.user_deck_list = MapDecks(call);
    reply.support_user_list = Supporters(call);
    reply.user_recovery_item_list = ItemsOf(call, ItemType::ApRecovery);
    return Error::NO_ERROR;
}

Error::CodeType Start(Call& call, const APIQuestStart& request, ResponseQuestStart& reply) {
    const MstQuestArea* area = ReachedArea(call, request.mst_quest_map_id, request.mst_quest_area_id);
    const OtherPlayer* supporter = call.design.Other(request.support_trn_user_id);
    if (!area || !supporter) return Error::COMMON_MST_NOT_FOUND;
    reply.user_deck_list = Fighters(call.player, request.deck_id);
    if (reply.user_deck_list.empty()) return Error::QUEST_START_USER_DECK_NOT_FOUND;
    const int ap = call.player.Ap(call.design, call.now);
    if (ap < area->ap) return Error::QUEST_START_AP_NOT_ENOUGH;

    call.changed = true;
    call.player.SetAp(call.design, call.now, ap - area->ap);
    reply.user_deck_list.push_back(Supporter(call.design, *supporter));
    reply.quest_data = Describe(call, *area);

    Player::Quest& quest = call.player.quest = {};
    reply.quest_data.wave_data = MakeWaves(call.design, *area, quest.drops);
    quest.mst_quest_map_id = area->mst_quest_map_id;
    quest.mst_quest_area_id = area->mst_quest_area_id;
    quest.deck_id = request.deck_id;
    quest.ap = area->ap;
    quest.supporter = supporter->user_id;
    return Error::NO_ERROR;
}

Error::CodeType Continue(Call& call, const APIQuestContinue& request, ResponseQuestContinue& reply) {
    const Player::Quest& quest = call.player.quest;
    if (quest.mst_quest_area_id == 0 || quest.mst_quest_area_id != request.mst_quest_area_id)
        return Error::COMMON_PARAMETER_INVALID;
    call.changed = true;
    if (!call.player.AddItem(call.design, FREE_STONE, -call.design.Setting("CONTINUE_STONES")))
        return Error::QUEST_CONTINUE_ITEM_NOT_ENOUGH;
    reply.user_item_list = call.player.items;
    return Error::NO_ERROR;
}

// One star for each goal of the area that this win met; the win itself is worth one.
int Stars(const Design& design, const MstQuestArea& area, const APIQuestResult& result, size_t fighters) {
    int stars = 0;
    for (const int clearId : IntList(area.mst_quest_area_clear_rank_ids)) {
        const MstQuestClear* clear = design.mst_quest_clear.Find(clearId);
        bool met = clear != nullptr;
        for (const int conditionId : IntList(clear ? clear->mst_quest_clear_condition_ids : "")) {
            const MstQuestClearCondition* condition = design.mst_quest_clear_condition.Find(conditionId);
            const int type = condition ? condition->type : 0;
            if (type == 2) met &= result.turn_count <= condition->value;
            if (type == 3) met &= Split(result.existence_chara_ids, '|').size() >= fighters;
        }
        stars += met;
    }
    return std::clamp(stars, 1, 3);
}

// What one win of an area brings, given to the player and written down for the reply.
struct Spoils {
    std::vector<RewardInfo> rewards;
    int coins = 0, energy = 0, bondPoints = 0;

    void Take(Call& call, const std::vector<RewardInfo>& pack) {
        for (const RewardInfo& reward : pack) {
            if (call.player.HasRoomFor(reward))
                call.player.Give(call.design, reward);
            else
                call.player.Send(reward, "クエスト報酬", "カードがいっぱいのため、プレゼントに届きました。");
            const bool item = reward.present_type == static_cast<int>(RewardType::Item);
            int* sum = !item                             ? nullptr
                       : reward.present_id == TOV_COIN   ? &coins
                       : reward.present_id == ENERGY     ? &energy
                       : reward.present_id == BOND_POINT ? &bondPoints
                                                         : nullptr;
            if (sum)
                *sum += reward.value;
            else
                rewards.push_back(reward);
        }
    }
};

void Clear(Call& call, const MstQuestArea& area, int stars, Spoils& spoils) {
    auto known =
        std::ranges::find(call.player.areas, area.mst_quest_area_id, &Player::Area::mst_quest_area_id);
    if (known == call.player.areas.end()) {
        known = call.player.areas.insert(known, Player::Area());
        known->mst_quest_area_id = area.mst_quest_area_id;
        spoils.Take(call, OpenPack(call.design, area.mst_pack_id));
    }
    known->rank = std::max(known->rank, stars);
    const MstQuestSetting* setting =
        call.design.mst_quest_setting.Find(area.mst_quest_map_id, area.mst_quest_area_id);
    if (setting) spoils.Take(call, OpenPack(call.design, setting->mst_pack_id));
    call.player.Did(Deed::QuestClear, call.now);
    call.player.GainExp(call.design, call.now, area.exp);
}

Error::CodeType Result(Call& call, const APIQuestResult& request, ResponseQuestResult& reply) {
    Player& player = call.player;
    const MstQuestArea* area = call.design.mst_quest_area.Find(player.quest.mst_quest_area_id);
    if (!area || request.mst_quest_area_id != area->mst_quest_area_id ||
        request.mst_quest_map_id != area->mst_quest_map_id)
        return Error::COMMON_PARAMETER_INVALID;
    call.changed = true;
    const Player::Quest quest = std::exchange(player.quest, {});

    const std::vector<TrnDeckData> fighters = Fighters(player, quest.deck_id);
    const auto show = [&reply](int character, const TrnTovCardData& card) {
        ResponseQuestResult::UserDeckInfo& row = reply.user_deck_list.emplace_back();
        row.mst_character_id = character;
        row.mst_tov_card_id = card.mst_tov_card_id;
        row.exp = card.exp;
        row.level = card.level;
    };
    for (const TrnDeckData& fighter : fighters) show(fighter.mst_character_id, fighter.tov_card_data.front());
    if (const OtherPlayer* other = call.design.Other(quest.supporter)) {
        const TrnDeckData supporter = Supporter(call.design, *other);
        show(supporter.mst_character_id, supporter.tov_card_data.front());
        reply.supporter_data.use_support = 1;
        reply.supporter_data.name = other->nickname;
        if (StatusOf(player, other->user_id) == 0) reply.supporter_data.user_id = other->user_id;
    }
    reply.user_data.level = player.level;
    reply.user_data.exp = player.exp;

    if (request.result != 1) {
        player.SetAp(call.design, call.now, player.Ap(call.design, call.now) + quest.ap);
        return Error::NO_ERROR;
    }

    Spoils spoils;
    reply.clear_rank = Stars(call.design, *area, request, reply.user_deck_list.size());
    Clear(call, *area, reply.clear_rank, spoils);
    spoils.Take(call, quest.drops);
    for (const TrnDeckData& fighter : fighters)
        if (TrnTovCardData* card = player.TovCard(fighter.user_tov_card_id))
            Strengthen(call.design, *card, area->exp / static_cast<int>(fighters.size()));
    reply.exp = area->exp;
    reply.reward_list = spoils.rewards;
    reply.tov_coin = spoils.coins;
    reply.energy = spoils.energy;
    reply.friend_point = spoils.bondPoints;
    reply.user_item_list = player.items;
    return Error::NO_ERROR;
}

Error::CodeType Skip(Call& call, const APIQuestSkip& request, ResponseQuestSkip& reply) {
    const MstQuestArea* area = ReachedArea(call, request.mst_quest_map_id, request.mst_quest_area_id);
    if (!area || call.player.Rank(area->mst_quest_area_id) == 0 || request.quest_count < 1 ||
        request.quest_count > 100)
        return Error::COMMON_PARAMETER_INVALID;
    const int ap = call.player.Ap(call.design, call.now);
    if (ap < area->ap * request.quest_count) return Error::QUEST_START_AP_NOT_ENOUGH;

    call.changed = true;
    reply.user_data.level = call.player.level;
    reply.user_data.exp = call.player.exp;
    call.player.SetAp(call.design, call.now, ap - area->ap * request.quest_count);
    for (int i = 0; i < request.quest_count; i++) {
        Spoils spoils;
        Clear(call, *area, 0, spoils);
        reply.quest_reward_list.emplace_back().reward_list = spoils.rewards;
        reply.tov_coin += spoils.coins;
        reply.energy += spoils.energy;
        reply.friend_point += spoils.bondPoints;
        reply.exp += area->exp;
    }
    reply.user_recovery_item_list = ItemsOf(call, ItemType::ApRecovery);
    return Error::NO_ERROR;
}

}  // namespace

void AddQuestEndpoints(GameServer& server) {
    server.On<APIQuestMap>(ShowMap);
    server.On<APIQuestStart>(Start);
    server.On<APIQuestContinue>(Continue);
    server.On<APIQuestResult>(Result);
    server.On<APIQuestSkip>(Skip);
}
