#include "engine/base/gzip.h"

#include <zlib.h>

#include <algorithm>

std::optional<std::string> Gunzip(std::string_view packed, size_t largest) {
    constexpr int gzipOrZlib = 15 + 32;
    z_stream stream{};
    if (inflateInit2(&stream, gzipOrZlib) != Z_OK) return {};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    stream.avail_in = static_cast<uInt>(packed.size());

    std::string plain;
    int result = Z_OK;
    while (result == Z_OK && plain.size() <= largest) {
        const size_t done = plain.size();
        plain.resize(std::min(done + std::max<size_t>(packed.size() * 4, 1024), largest + 1));
        stream.next_out = reinterpret_cast<Bytef*>(plain.data() + done);
        stream.avail_out = static_cast<uInt>(plain.size() - done);
        result = inflate(&stream, Z_NO_FLUSH);
        plain.resize(plain.size() - stream.avail_out);
    }
    inflateEnd(&stream);
    if (result != Z_STREAM_END || plain.size() > largest) return {};
    return plain;
}
