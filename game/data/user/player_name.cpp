#include "game/data/user/player_name.h"

#include <algorithm>

#include "engine/base/text.h"

std::optional<std::string> PlayerName::Of(std::string_view typed) {
    if (!IsPlain(typed)) return {};
    constexpr std::u32string_view blanks = U" 　";
    std::u32string name = ToCharacters(typed);
    name.erase(name.find_last_not_of(blanks) + 1);
    name.erase(0, name.find_first_not_of(blanks));
    if (name.empty() || name.size() > Limit) return {};
    return FromCharacters(name);
}

bool PlayerName::IsPlain(std::string_view text) {
    return IsUtf8(text) && std::ranges::none_of(text, [](unsigned char c) { return c < ' ' || c == 0x7f; });
}
