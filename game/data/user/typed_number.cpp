#include "game/data/user/typed_number.h"

#include "engine/base/text.h"

std::string PlainDigits(std::string_view typed) {
    std::u32string text = ToCharacters(typed);
    for (char32_t& c : text) {
        if (c >= U'０' && c <= U'９') c = c - U'０' + U'0';
        if (c == U'\u3000') c = ' ';
    }
    return FromCharacters(text);
}
