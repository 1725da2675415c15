// One bundle on its way from the cache or else from the server. It starts when it is made. All who ask for the same
// bundle meanwhile share one download, which is abandoned when the last of them goes.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/files/bundle_cache.h"
#include "engine/files/package.h"

class BundleLoad {
  public:
    // A `crc` of 0 stands for none: nobody knows whether the cache's copy is the newest, so it serves only
    // when the server fails. `patience` is that of `Download::Limits`.
    BundleLoad(const BundleCache& cache, std::string_view bundle, std::string url, uint32_t crc,
               double patience = 0);
    // Of a bundle that is never kept.
    explicit BundleLoad(std::string url);
    ~BundleLoad();
    BundleLoad(const BundleLoad&) = delete;
    BundleLoad& operator=(const BundleLoad&) = delete;

    // Each may destroy this load.
    std::function<void()> then;     // runs once when done
    std::function<void()> arrived;  // runs when the bytes are here and only have to be checked and kept

    bool IsDone() const;
    bool HasArrived() const;
    float Progress() const;    // 0 to 1
    bool HasStalled() const;   // an attempt ended in silence since this load began; others may follow
    bool HasTimedOut() const;  // the last one did
    bool IsRefused() const;    // the server has no such bundle

    const std::shared_ptr<const Package>& Bundle() const;  // none after an error
    const std::string& Error() const;
    const std::string& CacheError() const;  // the bundle is whole, but this device could not keep it

  private:
    class Fetch;
    void Join(const std::filesystem::path& file, std::string url, uint32_t crc, double patience);

    std::shared_ptr<Fetch> fetch_;
    int earlierStalls_ = 0;
};
