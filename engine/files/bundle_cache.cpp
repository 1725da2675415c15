#include "engine/files/bundle_cache.h"

#include <fmt/format.h>
#include <openssl/sha.h>

#include <span>
#include <utility>

#include "engine/files/file.h"

namespace {

constexpr int kAttempts = 2;

Outcome OpenBundle(std::shared_ptr<const std::string> bytes, uint32_t crc,
                   std::shared_ptr<const Package>& bundle) {
    const auto found = Crc32(*bytes);
    if (crc != 0 && found != crc)
        return Outcome::Failed(fmt::format("the checksum is {} in place of {}", found, crc));
    auto package = std::make_shared<Package>();
    Outcome opened = package->OpenZip(std::move(bytes));
    if (opened) bundle = std::move(package);
    return opened;
}

}  // namespace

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

// What a worker found out about the bytes of a bundle.
struct BundleLoad::Copy {
    std::shared_ptr<const Package> bundle;
    std::string error;
    bool damaged = false;
};

BundleLoad::BundleLoad(const BundleCache& cache, std::string_view bundle, std::string url, uint32_t crc)
    : file_(cache.FileOf(bundle)), url_(std::move(url)), crc_(crc) {
    std::error_code ignored;  // shows when it is written
    if (!std::filesystem::exists(file_, ignored)) {
        Download();
        return;
    }
    auto copy = std::make_shared<Copy>();
    task_ = BackgroundTask(
        [copy, file = file_, crc] {
            const auto bytes = std::make_shared<std::string>();
            if (ReadFile(file, *bytes)) (void)OpenBundle(bytes, crc, copy->bundle);
        },
        [this, copy] { copy->bundle ? Finish(*copy) : Download(); });
}

float BundleLoad::Progress() const {
    if (done_) return 1;
    return call_ ? call_->Progress() : 0;
}

void BundleLoad::Download() {
    ++attempts_;
    call_ = std::make_unique<HttpCall>(url_);
    call_->then = [this] { TakeDownload(); };
}

void BundleLoad::TakeDownload() {
    auto copy = std::make_shared<Copy>();
    if (!call_->Error().empty()) {
        const bool isCutOff = call_->Status() < 400;
        if (isCutOff && attempts_ < kAttempts) return Download();
        copy->error = call_->Error();
        return Finish(*copy);
    }
    auto bytes = std::make_shared<const std::string>(call_->TakeBody());
    task_ = BackgroundTask(
        [copy, bytes, file = file_, crc = crc_] {
            Outcome opened = OpenBundle(bytes, crc, copy->bundle);
            copy->damaged = !opened;
            // A power cut may leave a file of which only the name is there; the checksum finds it.
            if (opened) opened = WriteFile(file, *bytes);
            copy->error = opened.error;
        },
        [this, copy] { copy->damaged&& attempts_ < kAttempts ? Download() : Finish(*copy); });
    if (arrived) arrived();
}

void BundleLoad::Finish(Copy& copy) {
    error_ = std::move(copy.error);
    if (error_.empty()) bundle_ = std::move(copy.bundle);
    done_ = true;
    if (const auto finished = std::exchange(then, {})) finished();
}
