// What can still be read of a damaged SQLite file, without SQLite: its bytes are searched.
#pragma once

#include <optional>
#include <string>
#include <string_view>

// The text beside this key in a table of two columns; of several versions the newest.
std::optional<std::string> SalvageText(std::string_view bytes, std::string_view key);
