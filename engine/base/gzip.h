// Unpacks what a web server sent gzipped.
#pragma once

#include <optional>
#include <string>
#include <string_view>

std::optional<std::string> Gunzip(std::string_view packed);  // none when it is damaged or cut off
