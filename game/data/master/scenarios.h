// The design tables of scenarios.
#pragma once

#include "game/data/master/table_base.h"

enum class AdvType { Quest = 1, Event = 2, Card = 3, Communication = 4, Tutorial = 9999 };

struct MstAdv : TableBase {
    FIELDS(MstAdv, TableBase,
        (int, mst_adv_id)
        (std::string, chapter)
        (int, sort)
        (std::string, title)
        (std::string, script_name)
        (AdvType, type)
        (int, mst_character_id)
        (std::string, filter_ids)
        (int, mst_pack_id)
        (int, special)
        (std::string, flavor_text))

    int PrimaryKey() const { return mst_adv_id; }
    std::vector<int> FilterIdList() const { return IntList(filter_ids); }
};

struct MstAdvSection : TableBase {
    FIELDS(MstAdvSection, TableBase,
        (int, mst_adv_section_id)
        (int, mst_adv_id)
        (int, sort)
        (std::string, title))

    int PrimaryKey() const { return mst_adv_section_id; }
};

struct MstCardAdv : TableBase {
    FIELDS(MstCardAdv, TableBase,
        (int, mst_card_id)
        (std::string, title)
        (int, view_flg))

    int PrimaryKey() const { return mst_card_id; }
};

struct MstCharacterAdv : TableBase {
    FIELDS(MstCharacterAdv, TableBase,
        (int, mst_character_adv_id)
        (int, mst_character_id)
        (std::string, title)
        (int, view_flg))

    int PrimaryKey() const { return mst_character_adv_id; }
};

struct MstEventAdv : TableBase {
    FIELDS(MstEventAdv, TableBase,
        (int, mst_event_adv_id)
        (int, mst_adv_id)
        (int, view_flg))

    int PrimaryKey() const { return mst_event_adv_id; }
};

struct MstQuestAdv : TableBase {
    FIELDS(MstQuestAdv, TableBase,
        (int, mst_quest_adv_id)
        (int, mst_adv_id)
        (int, view_flg))

    int PrimaryKey() const { return mst_quest_adv_id; }
};
