// All design tables: what a login brings, what the device keeps of it, and `MstData`, from which the game reads.
#pragma once

#include "engine/base/log.h"
#include "game/data/master/abilities.h"
#include "game/data/master/cards.h"
#include "game/data/master/items.h"
#include "game/data/master/missions.h"
#include "game/data/master/notices.h"
#include "game/data/master/offers.h"
#include "game/data/master/quests.h"
#include "game/data/master/scenarios.h"
#include "game/data/master/table.h"

struct MasterTables : Record {
    FIELDS(MasterTables, Record,
        (Table<MstAdv>, mst_adv)
        (Table<MstAdvSection>, mst_adv_section)
        (Table<MstBanner>, mst_banner)
        (Table<MstBgm>, mst_bgm)
        (Table<MstAbilityEffect>, mst_ability_effect)
        (Table<MstAbilityCondition>, mst_ability_condition)
        (Table<MstAbilityDetail>, mst_ability_detail)
        (Table<MstAbility>, mst_ability)
        (Table<MstAttackTarget>, mst_attack_target)
        (Table<MstCardAdv>, mst_card_adv)
        (Table<MstCardLevel>, mst_card_level)
        (Table<MstCharacter>, mst_character)
        (Table<MstCharacterAdv>, mst_character_adv)
        (Table<MstEffect>, mst_effect)
        (Table<MstEventAdv>, mst_event_adv)
        (Table<MstEventMission>, mst_event_mission)
        (Table<MstEventMissionRotation>, mst_event_mission_rotation)
        (Table<MstExchange>, mst_exchange)
        (Table<MstGacha>, mst_gacha)
        (Table<MstGachaSetting>, mst_gacha_setting)
        (Table<MstGachaWeight>, mst_gacha_weight)
        (Table<MstGameSetting>, mst_game_settings)
        (Table<MstInformation>, mst_information)
        (Table<MstTov>, mst_tov)
        (Table<MstTovCard>, mst_tov_card)
        (Table<MstTovCardEvolutionSetting>, mst_tov_card_evolution_setting)
        (Table<MstWeapon>, mst_weapon)
        (Table<MstItem>, mst_item)
        (Table<MstItemShop>, mst_item_shop)
        (Table<MstLoginSchedule>, mst_login_schedule)
        (Table<MstMission>, mst_mission)
        (Table<MstMissionRotation>, mst_mission_rotation)
        (Table<MstPack>, mst_pack)
        (Table<MstPresent>, mst_present)
        (Table<MstQuestAdv>, mst_quest_adv)
        (Table<MstQuestArea>, mst_quest_area)
        (Table<MstEnemy>, mst_enemy)
        (Table<MstEnemyGroup>, mst_enemy_group)
        (Table<MstEnemyRegion>, mst_enemy_region)
        (Table<MstQuestMap>, mst_quest_map)
        (Table<MstQuestSetting>, mst_quest_setting)
        (Table<MstSceneCard>, mst_scene_card)
        (Table<MstSceneCardEvolutionSetting>, mst_scene_card_evolution_setting)
        (Table<MstSe>, mst_se)
        (Table<MstTicker>, mst_ticker)
        (Table<MstUserLevel>, mst_user_level)
        (Table<MstEnemyWave>, mst_enemy_wave)
        (Table<MstQuestClear>, mst_quest_clear)
        (Table<MstQuestClearCondition>, mst_quest_clear_condition)
        (Table<MstCardLimitbreak>, mst_card_limitbreak))
};

// Filled by the loader after each login and read everywhere: `MstData.mst_item.Find(5)`.
extern MasterTables MstData;

// Look-ups that are expected to succeed: a record that is missing leaves a line in the log.
struct Accessor {
    template <class T, class... Keys>
    static const T* Load(const Table<T>& table, Keys... keys) {
        const T* record = table.Find(keys...);
        if (!record) LogMissing(T::Type().name, {fmt::format("{}", keys)...});
        return record;
    }

  private:
    static void LogMissing(std::string_view type, std::initializer_list<std::string> keys);
};
