// Why a request failed: a code and a text for the player, from the server or from the client itself.
#pragma once

#include "engine/base/fields.h"

struct Error : Record {
    enum CodeType {
#define CODE(name, value) name = value,
#include "game/api/error_codes.inc"
#undef CODE
    };

    FIELDS(Error, Record,
        (int, code)
        (std::string, message))
};
