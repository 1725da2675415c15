// The design tables as this device keeps them between runs, so that a login brings only what has changed since.
#pragma once

#include "game/data/master/master_tables.h"

struct MasterCache {
    static constexpr const char* Key = "KEY_MASTER_DATA";

    // What a login must say that the device has: 0 without readable tables. Then the server sends everything.
    static int Revision();

    // The stored tables. What `Revision` has just read is not read again.
    static MasterTables Take();

    // `encrypted` was the JSON of a MasterTables. When it cannot be written, all stays as it was.
    static void Save(std::string_view encrypted, int revision);
};
