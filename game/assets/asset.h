// What comes out of a bundle: pictures, sounds and texts, decrypted and decoded.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/draw/sprite.h"
#include "engine/files/background_task.h"
#include "engine/files/package.h"
#include "engine/sound/sound_clip.h"

class BundleLoad;

// Only the member that fits its kind is set.
struct Asset {
    std::string name;  // the file's, without folders and extension
    SpritePtr sprite;
    std::shared_ptr<SoundClip> sound;
    std::string text;                       // of texts and templates
    std::shared_ptr<const Package> bundle;  // when no asset was named
};

struct AssetAddress {
    std::string bundle;
    std::string name;                 // empty: the bundle itself
    AssetKind kind = AssetKind::Any;  // once it is decrypted; `Any` stands for what the file says it is
    bool isDecrypt = false;

    bool operator==(const AssetAddress&) const = default;
};

// `kind` is what the bytes are once they are decrypted. May be called on any thread.
Outcome ReadAsset(const Package& bundle, const Package::File& file, AssetKind kind, bool isDecrypt,
                  Asset& asset);

// One asset on its way: its bundle is fetched, then it is read, all off the game's thread. It starts when it is made
// and is abandoned when it goes.
class AssetLoad {
  public:
    explicit AssetLoad(AssetAddress address);
    // Out of a package that is here; without a file it fails.
    AssetLoad(std::shared_ptr<const Package> package, const Package::File* file);
    ~AssetLoad();
    AssetLoad(const AssetLoad&) = delete;
    AssetLoad& operator=(const AssetLoad&) = delete;

    std::function<void()> then;  // runs once when done; may destroy this load

    bool IsDone() const { return done_; }
    const std::string& Error() const { return error_; }
    const Asset* Result() const { return done_ && error_.empty() ? asset_.get() : nullptr; }
    bool HasStalled() const;  // its bundle met silence, and has not come
    bool IsRefused() const;   // the server has no such bundle

  private:
    void Read(std::shared_ptr<const Package> package, const Package::File* file, AssetKind kind,
              bool isDecrypt);
    void Finish(std::string error);

    std::unique_ptr<BundleLoad> bundle_;
    BackgroundTask task_;
    std::shared_ptr<Asset> asset_ = std::make_shared<Asset>();
    std::string error_;
    bool done_ = false;
};
