// The design tables of missions. They travel with the others; the client shows what the server makes of them.
#pragma once

#include "game/data/master/table_base.h"

struct MstMission : TableBase {
    FIELDS(MstMission, TableBase,
        (int, mst_mission_id)
        (int, mst_pack_id)
        (std::string, open_mst_mission_ids)
        (int, secret_flg)
        (int, target_type)
        (int, target_value)
        (int, view_flg)
        (std::string, title)
        (std::string, description))

    int PrimaryKey() const { return mst_mission_id; }
};

struct MstMissionRotation : TableBase {
    FIELDS(MstMissionRotation, TableBase,
        (int, mst_mission_rotation_id)
        (int, mst_pack_id)
        (std::string, open_mst_mission_ids)
        (int, rotation_day)
        (int, secret_flg)
        (int, target_type)
        (int, target_value)
        (int, view_flg)
        (std::string, title)
        (std::string, description))

    int PrimaryKey() const { return mst_mission_rotation_id; }
};

struct MstEventMission : TableBase {
    FIELDS(MstEventMission, TableBase,
        (int, mst_event_mission_id)
        (int, mst_event_id)
        (int, mst_pack_id)
        (std::string, description)
        (std::string, open_mst_mission_ids)
        (int, secret_flg)
        (int, target_type)
        (int, target_value)
        (std::string, title)
        (int, view_flg))

    int PrimaryKey() const { return mst_event_mission_id; }
};

struct MstEventMissionRotation : TableBase {
    FIELDS(MstEventMissionRotation, TableBase,
        (int, mst_event_mission_rotation_id)
        (int, mst_event_id)
        (int, mst_pack_id)
        (std::string, description)
        (std::string, open_mst_mission_ids)
        (int, secret_flg)
        (int, rotation_day)
        (int, target_type)
        (int, target_value)
        (std::string, title)
        (int, view_flg))

    int PrimaryKey() const { return mst_event_mission_rotation_id; }
};
