// Bundles from the resource server: each is a package that is downloaded once and kept on this device, under a hash
// of its name. A copy counts only while its CRC-32 is the one that is asked for.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string_view>
#include <utility>

#include "engine/base/outcome.h"

class BundleCache {
  public:
    explicit BundleCache(std::filesystem::path folder) : folder_(std::move(folder)) {}

    // What a killed process has left unfinished. What is being written stays, whoever does it.
    void RemoveUnfinished() const;
    uint64_t Size() const;  // in bytes
    Outcome Clear();

    std::filesystem::path FileOf(std::string_view bundle) const;
    // The first one makes the folder.
    static Outcome Write(const std::filesystem::path& file, std::string_view bytes);

  private:
    std::filesystem::path folder_;
};
