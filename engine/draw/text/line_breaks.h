// Where a line of Japanese or Western text may end.
#pragma once

bool IsBlank(char32_t c);
bool MayBreakBetween(char32_t before, char32_t after);
// Where the reader would pause. Japanese has no blanks, but what follows a particle or an ending seldom is hiragana.
bool IsPhraseBetween(char32_t before, char32_t after);
