// Loads single pictures, texts and sounds out of their bundles, and answers in the order in which they were asked for.
// When the server keeps silent, the player decides whether to go on waiting. It goes with its scene, and so do all
// loads that are still under way. Screens use it through ResourceManager.
#pragma once

#include <deque>
#include <map>
#include <string>
#include <vector>

#include "engine/scene/singleton_mono.h"
#include "game/assets/asset.h"
#include "game/assets/loading/listener.h"

struct AssetBundleLoadData {
    std::string assetBundleName;
    std::string assetName;
    AssetKind kind = AssetKind::Any;
    bool isDecrypt = false;
    Listener listener;
    std::function<void(Asset&)> success;
    std::function<void()> failed;

    int retryCount = 0;  // by the player
    std::unique_ptr<AssetLoad> load;
};

class AssetBundleLoader : public SingletonMono<AssetBundleLoader> {
    FIELDS(AssetBundleLoader, SingletonMono<AssetBundleLoader>, )

    static constexpr float TIME_OUT_LIMIT = 30;  // seconds of game time
    static constexpr int RETRY_COUNT = 3;

    void LoadAsset(AssetBundleLoadData data);
    // At once when the picture is in the pool.
    void LoadDecryptSprite(Component* owner, const std::string& assetBundleName, const std::string& assetName,
                           std::function<void(SpritePtr)> success, std::function<void()> failed = {});

    // Fills the pool with pictures of one kind, or with each name's own folder, behind the "connecting" overlay. The
    // completion runs in any case, at once when nothing is missing.
    void PreLoadCardListSprite(Component* owner, const std::vector<std::string>& assetNames,
                               std::function<void()> preLoadCompleted);
    void PreLoadCharacterIconSprite(Component* owner, const std::vector<std::string>& assetNames,
                                    std::function<void()> preLoadCompleted);
    void PreLoadCardIconSprite(Component* owner, const std::vector<std::string>& assetNames,
                               std::function<void()> preLoadCompleted);
    void PreLoadCardRewardIconSprite(Component* owner,
                                     const std::map<std::string, std::string>& assetNameDict,
                                     std::function<void()> preLoadCompleted);

    // Icons and list pictures that were shown once, by name and checksum. Whoever clears the cache clears it too.
    static inline std::map<std::string, SpritePtr> _preLoadSpritePool;

    void Update() override;
    void OnDestroy() override { _loadBundleList.clear(); }

  private:
    struct Completion {
        Listener listener;
        std::function<void()> run;
    };

    void Answer();
    void FetchAhead();
    void OnSuccess(Asset* asset);
    void Skip() { OnSuccess(nullptr); }
    void OnTimeOut();
    void ReLoad();
    void OnFailed();
    void OnFailedSkip();
    void Report(const AssetBundleLoadData& data);
    void GiveUp();
    void DownloadEnd();
    void Ask(const char* title, const char* message, void (AssetBundleLoader::*ok)(),
             void (AssetBundleLoader::*cancel)());

    std::deque<AssetBundleLoadData> _loadBundleList;
    float _timeLeft = TIME_OUT_LIMIT;  // of the first one
    bool _isAsking = false;            // the player; nothing moves until the answer
    std::vector<Completion> _preLoadCompleted;
    Ref<Object> _connecting;
};
