// The design tables of notices, banners, music and sounds.
#pragma once

#include "game/data/master/table_base.h"

struct MstInformation : TableBase {
    FIELDS(MstInformation, TableBase,
        (int, mst_information_id)
        (int, category)
        (int, device_type)
        (std::string, date)
        (std::string, information_text)
        (int, sort_no)
        (std::string, title)
        (int, view_flg))

    int PrimaryKey() const { return mst_information_id; }
    bool IsShown() const { return view_flg != 0; }  // hidden news is sent, too: devices must stop counting it
};

struct MstBanner : TableBase {
    FIELDS(MstBanner, TableBase,
        (int, mst_banner_id)
        (int, device_type)
        (int, file_version)
        (std::string, move_page)
        (int, sort_no)
        (int, view_flg)
        (int, view_type))

    int PrimaryKey() const { return mst_banner_id; }
};

struct MstBgm : TableBase {
    FIELDS(MstBgm, TableBase,
        (int, mst_bgm_id)
        (std::string, bgm_name)
        (int, file_version)
        (int, view_flg))

    int PrimaryKey() const { return mst_bgm_id; }
};

struct MstSe : TableBase {
    FIELDS(MstSe, TableBase,
        (int, mst_se_id)
        (int, file_version)
        (int, view_flg)
        (std::string, se_name))

    int PrimaryKey() const { return mst_se_id; }
};

struct MstTicker : TableBase {
    FIELDS(MstTicker, TableBase,
        (int, mst_ticker_id))

    int PrimaryKey() const { return mst_ticker_id; }
};

struct MstLoginSchedule : TableBase {
    FIELDS(MstLoginSchedule, TableBase,
        (int, mst_login_schedule_id)
        (std::string, sessionout_datetime))

    int PrimaryKey() const { return mst_login_schedule_id; }
};
