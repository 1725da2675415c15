// A file in memory, as libsndfile reads and writes it.
#pragma once

#include <sndfile.h>

#include <string>

struct MemoryFile {
    std::string bytes;
    size_t at = 0;

    // None when the bytes are no sound, or the format can't be written.
    SNDFILE* Open(int mode, SF_INFO& info);
};
