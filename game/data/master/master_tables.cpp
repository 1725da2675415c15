#include "game/data/master/master_tables.h"

MasterTables MstData;

void Accessor::LogMissing(std::string_view type, std::initializer_list<std::string> keys) {
    Log::Error("{}にID{}は存在しません。", type, fmt::join(keys, ":"));
}
