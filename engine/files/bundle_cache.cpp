#include "engine/files/bundle_cache.h"

#include <fmt/format.h>
#include <openssl/sha.h>

#include <span>
#include <utility>

BundleCache::BundleCache(std::filesystem::path folder) : folder_(std::move(folder)) {
    std::error_code ignored;  // shows when the first bundle is written
    std::filesystem::create_directories(folder_, ignored);
}

std::filesystem::path BundleCache::FileOf(std::string_view bundle) const {
    unsigned char hash[SHA256_DIGEST_LENGTH];
    SHA256(reinterpret_cast<const unsigned char*>(bundle.data()), bundle.size(), hash);
    return folder_ / fmt::format("{:02x}", fmt::join(std::span(hash), ""));
}

uint64_t BundleCache::Size() const {
    uint64_t size = 0;
    std::error_code gone;
    for (const auto& entry : std::filesystem::directory_iterator(folder_, gone)) {
        const uint64_t bytes = entry.file_size(gone);
        if (!gone) size += bytes;
    }
    return size;
}

Outcome BundleCache::Clear() {
    std::error_code failure;
    std::filesystem::remove_all(folder_, failure);
    if (!failure) std::filesystem::create_directories(folder_, failure);
    return failure ? Outcome::Failed("cannot clear the bundle cache: " + failure.message()) : Outcome{};
}
