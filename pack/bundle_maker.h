// Turns a tree of files into what the resource server delivers: bundles that are named after their files, the lists
// of their checksums, and the manifest. What did not change since the last time is left alone.
#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/outcome.h"

// Which bundle a file of the tree goes into, and as what.
struct BundlePlace {
    std::string bundle;      // lower case
    std::string asset;       // path inside the bundle
    bool encrypted = false;  // pictures and texts that the player collects
};
BundlePlace PlaceInBundle(std::string_view path);

class BundleMaker {
  public:
    // With the key and start vector of the cipher for pictures and texts.
    BundleMaker(std::string_view key, std::string_view start) : key_(key), start_(start) {}

    // The names of the bundles that `Make` makes of these folders.
    static Outcome NamesOf(const std::vector<std::filesystem::path>& folders, std::set<std::string>& names);

    // Several folders together make the tree; of two files with the same path the later folder's counts.
    // `made` tells how many bundles were written: none when a file is refused.
    Outcome Make(const std::vector<std::filesystem::path>& folders, const std::filesystem::path& output,
                 std::string_view platform, int& made) const;

  private:
    struct Bundle {
        std::map<std::string, std::filesystem::path> files;  // by their paths inside
        bool encrypted = false;
    };
    static Outcome Gather(const std::vector<std::filesystem::path>& folders,
                          std::map<std::string, Bundle>& bundles);
    Outcome Pack(const Bundle& bundle, std::string& zip) const;
    std::string Fingerprint(const Bundle& bundle) const;

    std::string key_, start_;
};
