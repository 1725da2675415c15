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
    std::string text;  // of texts and templates
};

// `kind` is what the bytes are once they are decrypted. May be called on any thread.
Outcome ReadAsset(const Package& bundle, const Package::File& file, AssetKind kind, bool isDecrypt,
                  Asset& asset);

// One asset on its way: its bundle is fetched, then it is read, all off the game's thread. It starts when it is made
// and is abandoned when it goes.
class AssetLoad {
  public:
    // The kind `Any` stands for what the file says it is.
    AssetLoad(std::string bundleName, std::string assetName, AssetKind kind, bool isDecrypt);
    ~AssetLoad();
    AssetLoad(const AssetLoad&) = delete;
    AssetLoad& operator=(const AssetLoad&) = delete;

    std::function<void()> then;  // runs once when done; may destroy this load

    bool IsDone() const { return done_; }
    const std::string& Error() const { return error_; }
    Asset& Result() { return *asset_; }  // after no error

  private:
    void Read(std::string assetName, AssetKind kind, bool isDecrypt);
    void Finish(std::string error);

    std::unique_ptr<BundleLoad> bundle_;
    BackgroundTask task_;
    std::shared_ptr<Asset> asset_ = std::make_shared<Asset>();
    std::string error_;
    bool done_ = false;
};
