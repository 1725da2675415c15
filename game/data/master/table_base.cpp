#include "game/data/master/table_base.h"

Vec3 PointOf(std::string_view text) {
    const std::vector<std::string> parts = Split(text, '|');
    if (parts.size() < 2) return {};
    return {static_cast<float>(ToNumber(parts[0]).value_or(0)),
            static_cast<float>(ToNumber(parts[1]).value_or(0)), 0};
}
