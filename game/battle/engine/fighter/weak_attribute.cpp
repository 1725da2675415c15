#include "game/battle/engine/fighter/weak_attribute.h"

#include "engine/base/log.h"
#include "game/battle/engine/text_list.h"

namespace battle {

namespace {

int Parse(std::string_view piece, std::string_view complaint) {
    const std::optional<int> number = ToInt(piece);
    if (!number) Log::Error("{}{} : 0 のまま実行します", complaint, piece);
    return number.value_or(0);
}

}  // namespace

WeakAttribute::WeakAttribute(std::string_view text) : hasTable_(!text.empty()) {
    for (TextList pairs(text); pairs.HasNext();) {
        TextList pair(pairs.Next(), ':');
        const int type = Parse(pair.Next(), "弱点属性タイプのパースに失敗しました。");
        const int percentage = Parse(pair.Next(), "倍率のパースに失敗しました。");
        if (type >= 0 && type < static_cast<int>(percentages_.size()))
            percentages_[static_cast<size_t>(type)] = static_cast<float>(percentage);
    }
}

}  // namespace battle
