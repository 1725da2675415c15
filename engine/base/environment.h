// What whoever starts the program tells it by a variable.
#pragma once

#include <cstdlib>
#include <string>

inline std::string Environment(const char* name, const char* otherwise = "") {
    const char* value = std::getenv(name);
    return value ? value : otherwise;
}
