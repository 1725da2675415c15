// Where bundles come from: their addresses on the resource server, their checksums from the version lists, and the
// cache on this device. Everything that fetches a bundle does it here.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/files/bundle_load.h"

struct BundleServer {
    static BundleCache Cache();
    static std::string Url(std::string_view file);  // below the platform's folder
    // 0, and a line in the log, when the lists do not name it.
    static uint32_t GetCRC(std::string_view bundle);
    // Between the two a login offers the bundle, also after the game was closed.
    static void Expect(std::string_view bundle);
    static void Settle(std::string_view bundle);  // it is here, or comes when a screen needs it
    static bool IsExpected(std::string_view bundle);
    // Starts at once; the bundle is abandoned with the load.
    static std::unique_ptr<BundleLoad> Fetch(std::string_view bundle, double patience = 0);
    // For where nobody can log in to learn of newer checksums: unless the cache has the listed one, any will do.
    static std::unique_ptr<BundleLoad> FetchAny(std::string_view bundle);
};
