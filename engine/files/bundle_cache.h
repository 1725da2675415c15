// Bundles from the resource server: each is a package that is downloaded once and kept on this device, under a hash
// of its name. A copy counts only while its CRC-32 is the one that is asked for.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/files/background_task.h"
#include "engine/files/package.h"
#include "engine/net/http.h"

class BundleCache {
  public:
    explicit BundleCache(std::filesystem::path folder);

    uint64_t Size() const;  // in bytes
    Outcome Clear();

    std::filesystem::path FileOf(std::string_view bundle) const;

  private:
    std::filesystem::path folder_;
};

// One bundle on its way from the cache or else from the server. It starts when it is made and is abandoned when it
// goes. A damaged or cut off download is fetched once more, then reported.
class BundleLoad {
  public:
    // A `crc` of 0 stands for none: any copy will do.
    BundleLoad(const BundleCache& cache, std::string_view bundle, std::string url, uint32_t crc);
    BundleLoad(const BundleLoad&) = delete;
    BundleLoad& operator=(const BundleLoad&) = delete;

    std::function<void()> then;     // runs once when done; may destroy this load
    std::function<void()> arrived;  // runs when the bytes are here and only have to be checked and kept

    bool IsDone() const { return done_; }
    bool HasArrived() const { return call_ && call_->IsDone(); }
    float Progress() const;                                       // 0 to 1
    const std::string& Error() const { return error_; }
    const std::shared_ptr<const Package>& Bundle() const { return bundle_; }  // none after an error

  private:
    struct Copy;
    void Download();
    void TakeDownload();
    void Finish(Copy& copy);

    std::filesystem::path file_;
    std::string url_;
    uint32_t crc_;
    int attempts_ = 0;
    BackgroundTask task_;
    std::unique_ptr<HttpCall> call_;
    std::string error_;
    std::shared_ptr<const Package> bundle_;
    bool done_ = false;
};
