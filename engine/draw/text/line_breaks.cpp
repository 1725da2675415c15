#include "engine/draw/text/line_breaks.h"

#include <string_view>

namespace {

constexpr std::u32string_view neverFirst =
    U"、。，．・：；？！゛゜ヽヾゝゞ々ー）〕］｝〉》」』】〙〗〟’”｠»ぁぃぅぇぉっゃゅょゎゕゖァィゥェォッャュョヮヵヶ"
    U"〜～％℃‰′″,.:;?!)]}%｡､｣ｧｨｩｪｫｬｭｮｯｰﾞﾟ";
constexpr std::u32string_view neverLast = U"（〔［｛〈《「『【〘〖〝‘“｟«([{￥＄＃＠※#@$｢";
constexpr std::u32string_view neverParted = U"…‥—―";  // from another of their kind

bool Has(std::u32string_view list, char32_t c) { return list.find(c) != list.npos; }
// Letters, digits and signs of which words and numbers are made.
bool IsWestern(char32_t c) { return (c > ' ' && c < 0x2000) || c == U'’'; }
bool IsHiragana(char32_t c) { return c >= U'ぁ' && c <= U'ゟ'; }

}  // namespace

bool IsBlank(char32_t c) { return c == ' ' || c == '\t' || c == '\n' || c == U'　'; }

bool MayBreakBetween(char32_t before, char32_t after) {
    if (IsBlank(after)) return false;  // blanks hang at the end of their line
    if (IsBlank(before)) return true;
    if (Has(neverFirst, after) || Has(neverLast, before)) return false;
    if (before == after && Has(neverParted, before)) return false;
    return !(IsWestern(before) && IsWestern(after)) || before == '-' || before == '/';
}

bool IsPhraseBetween(char32_t before, char32_t after) {
    constexpr std::u32string_view pauses = U"、。，．：；！？", prefixes = U"おご";
    if (IsBlank(before) || Has(pauses, before)) return true;
    return IsHiragana(before) && !Has(prefixes, before) && !IsHiragana(after);
}
