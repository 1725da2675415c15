// Unpacks what a web server sent gzipped.
#pragma once

#include <optional>
#include <string>
#include <string_view>

// None when it is damaged or cut off, or would be more than `largest` bytes.
std::optional<std::string> Gunzip(std::string_view packed, size_t largest = 64 << 20);
