#include "game/data/master/table_base.h"

#include "engine/base/log.h"
#include "game/data/master/items.h"

Vec3 PointOf(std::string_view text) {
    const std::vector<std::string> parts = Split(text, '|');
    if (parts.size() < 2) return {};
    return {static_cast<float>(ToNumber(parts[0]).value_or(0)),
            static_cast<float>(ToNumber(parts[1]).value_or(0)), 0};
}

int MstGameSetting::Number() const {
    const std::optional<int> number = ToInt(value);
    if (!number) Log::Error("パースに失敗しました : {}", value);
    return number.value_or(0);
}
