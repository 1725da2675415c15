// What every reply has: an error, the server's own troubles, and the head with the player's state.
#pragma once

#include "game/api/error.h"
#include "game/data/common_response.h"

// An entry of the server's list of troubles. The client only counts them.
struct PHPError : Record {
    FIELDS(PHPError, Record,
        (std::string, line)
        (std::string, function)
        (std::string, file))
};

struct ResponseBase : Record {
    FIELDS(ResponseBase, Record,
        (Error, error)
        (std::vector<PHPError>, trace_list)
        (CommonResponse, header))

    bool HasError() const { return error.code != 0; }
};
