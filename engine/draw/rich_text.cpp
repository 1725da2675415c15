#include "engine/draw/rich_text.h"

#include <charconv>

#include "engine/base/text.h"

std::optional<Color> ParseColor(std::string_view text) {
    static constexpr std::pair<std::string_view, unsigned> names[] = {
        {"white", 0xFFFFFF},   {"black", 0x000000},  {"red", 0xFF0000},    {"green", 0x008000},
        {"blue", 0x0000FF},    {"yellow", 0xFFFF00}, {"orange", 0xFFA500}, {"cyan", 0x00FFFF},
        {"magenta", 0xFF00FF}, {"lime", 0x00FF00},   {"purple", 0x800080}, {"grey", 0x808080},
        {"silver", 0xC0C0C0},  {"brown", 0xA52A2A},
    };
    if (!text.starts_with('#')) {
        for (const auto& [name, hex] : names)
            if (ToLower(text) == name) return Color::Rgb(hex);
        return std::nullopt;
    }
    text.remove_prefix(1);
    std::string digits;
    for (const char digit : text) digits.append(text.size() < 6 ? 2 : 1, digit);
    if (digits.size() == 6) digits += "ff";
    unsigned value = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
    if (digits.size() != 8 || error != std::errc() || end != digits.data() + 8) return std::nullopt;
    return Color::Rgb(value >> 8, float(value & 255) / 255);
}

namespace {

// Obeys one tag, without its brackets; false when it is none.
bool Obey(std::string_view tag, std::vector<LetterStyle>& colors, std::vector<LetterStyle>& sizes,
          int& bold) {
    if (tag == "b") return ++bold, true;
    if (tag == "/b") return bold = std::max(0, bold - 1), true;
    if (tag == "/color" || tag == "/size") {
        auto& open = tag == "/size" ? sizes : colors;
        if (open.size() > 1) open.pop_back();
        return true;
    }
    const size_t equals = tag.find('=');
    if (equals == tag.npos) return false;
    std::string_view value = tag.substr(equals + 1);
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"')
        value = value.substr(1, value.size() - 2);
    if (tag.starts_with("color=")) {
        const auto color = ParseColor(value);
        if (color) colors.push_back({*color});
        return color.has_value();
    }
    if (tag.starts_with("size=")) {
        const auto size = ToNumber(value);
        if (!size || *size < 1 || *size > 500) return false;
        sizes.push_back({.size = float(*size)});
        return true;
    }
    return false;
}

}  // namespace

StyledText ReadRichText(std::u32string_view text, const LetterStyle& base) {
    StyledText out;
    std::vector<LetterStyle> colors{base}, sizes{base};
    int bold = 0;
    for (size_t i = 0; i < text.size(); i++) {
        const size_t end = text[i] == '<' ? text.find(U'>', i) : text.npos;
        if (end != text.npos && end - i < 40 &&
            Obey(FromCharacters(text.substr(i + 1, end - i - 1)), colors, sizes, bold)) {
            i = end;
            continue;
        }
        out.characters += text[i];
        out.styles.push_back({colors.back().color, sizes.back().size, base.bold || bold > 0});
    }
    return out;
}
