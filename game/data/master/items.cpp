#include "game/data/master/items.h"

#include "engine/base/log.h"

int MstGameSetting::Number() const {
    const std::optional<int> number = ToInt(value);
    if (!number) Log::Error("パースに失敗しました : {}", value);
    return number.value_or(0);
}
