// What every record of the game's design tables has. The records are plain data that the server sends with the
// login; nobody changes one after it was read. Fields that hold several numbers are texts with "|" between them.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/base/fields.h"
#include "engine/base/geometry.h"
#include "engine/base/text.h"

struct TableBase : Record {
    FIELDS(TableBase, Record,
        (std::string, start_datetime)
        (std::string, end_datetime))
};

// Keys of the tables whose records are told apart by two or three numbers.
using KeyPair = std::array<int, 2>;
using KeyTriple = std::array<int, 3>;

// The number at a place of a list field, 0 where the list is too short.
inline int NumberAt(const std::vector<int>& numbers, size_t index) {
    return index < numbers.size() ? numbers[index] : 0;
}

// The point of a "x|y" field, the origin where it holds no "|".
Vec3 PointOf(std::string_view text);
