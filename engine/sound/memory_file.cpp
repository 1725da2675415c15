#include "engine/sound/memory_file.h"

#include <algorithm>
#include <cstring>

namespace {

MemoryFile& In(void* file) { return *static_cast<MemoryFile*>(file); }

sf_count_t Length(void* file) { return static_cast<sf_count_t>(In(file).bytes.size()); }

sf_count_t Tell(void* file) { return static_cast<sf_count_t>(In(file).at); }

sf_count_t Seek(sf_count_t offset, int whence, void* file) {
    const sf_count_t from = whence == SEEK_CUR ? Tell(file) : whence == SEEK_END ? Length(file) : 0;
    In(file).at = static_cast<size_t>(std::clamp<sf_count_t>(from + offset, 0, Length(file)));
    return Tell(file);
}

sf_count_t Read(void* to, sf_count_t count, void* file) {
    const size_t got = In(file).bytes.copy(static_cast<char*>(to), static_cast<size_t>(count), In(file).at);
    In(file).at += got;
    return static_cast<sf_count_t>(got);
}

sf_count_t Write(const void* from, sf_count_t count, void* file) {
    MemoryFile& memory = In(file);
    const size_t end = memory.at + static_cast<size_t>(count);
    if (memory.bytes.size() < end) memory.bytes.resize(end);
    std::memcpy(&memory.bytes[memory.at], from, static_cast<size_t>(count));
    memory.at = end;
    return count;
}

}  // namespace

SNDFILE* MemoryFile::Open(int mode, SF_INFO& info) {
    static SF_VIRTUAL_IO io{Length, Seek, Read, Write, Tell};
    return sf_open_virtual(&io, mode, &info, this);
}
