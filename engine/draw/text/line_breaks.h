// Where a line of Japanese or Western text may end.
#pragma once

bool IsBlank(char32_t c);
bool MayBreakBetween(char32_t before, char32_t after);
