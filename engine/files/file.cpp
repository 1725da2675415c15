#include "engine/files/file.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zlib.h>

#include <cerrno>
#include <cstdlib>
#include <cstring>

namespace {

Outcome Failure(const char* what, const std::filesystem::path& file, int why) {
    return Outcome::Failed(fmt::format("cannot {} {}: {}", what, file.string(), std::strerror(why)));
}

bool WriteAll(int descriptor, std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t count = write(descriptor, bytes.data(), bytes.size());
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) return false;
        bytes.remove_prefix(static_cast<size_t>(count));
    }
    return true;
}

bool ReadAll(int descriptor, std::string& bytes) {
    size_t filled = 0;
    while (filled < bytes.size()) {
        const ssize_t count = read(descriptor, bytes.data() + filled, bytes.size() - filled);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) return false;
        if (count == 0) break;
        filled += static_cast<size_t>(count);
    }
    bytes.resize(filled);
    return true;
}

}  // namespace

Outcome ReadFile(const std::filesystem::path& file, std::string& bytes) {
    const int descriptor = open(file.c_str(), O_RDONLY | O_CLOEXEC);
    if (descriptor < 0) return Failure("open", file, errno);
    struct stat state{};
    fstat(descriptor, &state);
    bytes.resize(static_cast<size_t>(state.st_size));
    const bool done = ReadAll(descriptor, bytes);
    const int why = errno;
    close(descriptor);
    return done ? Outcome{} : Failure("read", file, why);
}

Outcome WriteFile(const std::filesystem::path& file, std::string_view bytes) {
    std::string unfinished = file.string() + ".XXXXXX";
    const int descriptor = mkostemp(unfinished.data(), O_CLOEXEC);
    if (descriptor < 0) return Failure("create", file, errno);
    flock(descriptor, LOCK_EX);
    bool done = WriteAll(descriptor, bytes);
    int why = errno;
    if (close(descriptor) != 0 && done) {
        done = false;
        why = errno;
    }
    if (done && std::rename(unfinished.c_str(), file.c_str()) != 0) {
        done = false;
        why = errno;
    }
    if (done) return {};
    unlink(unfinished.c_str());
    return Failure("write", file, why);
}

uint32_t Crc32(std::string_view bytes) {
    return static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}
