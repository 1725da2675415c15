// Where a line of Japanese or Western text may end.
#pragma once

#include <string_view>

bool IsBlank(char32_t c);
bool MayBreakBetween(char32_t before, char32_t after);
// Whether the reader would pause before that character, which is not the first. Japanese has no blanks, but what follows a
// particle or an ending seldom is hiragana.
bool IsPhraseAt(std::u32string_view text, size_t character);
