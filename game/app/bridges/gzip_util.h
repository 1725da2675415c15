// Unpacks the gzipped text of a server's reply.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/gzip.h"

struct GZIPutil {
    // Empty when it is damaged.
    static std::string Decompress(std::string_view bytes) { return Gunzip(bytes).value_or(""); }
};
