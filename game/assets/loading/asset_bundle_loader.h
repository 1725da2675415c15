// Loads single pictures, texts and sounds out of their bundles, and answers in the order in which they were asked for,
// sounds after all else. What many ask for is loaded once; what nobody waits for any more is passed over. When the server
// keeps silent, the player decides whether to go on waiting. It goes with its scene, and so do all loads that are still
// under way. Screens use it through ResourceManager.
#pragma once

#include <deque>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/scene/callback.h"
#include "engine/scene/routine.h"
#include "engine/scene/singleton_mono.h"
#include "game/assets/asset.h"

class AssetBundleLoader : public SingletonMono<AssetBundleLoader> {
    FIELDS(AssetBundleLoader, SingletonMono<AssetBundleLoader>, )

    static constexpr int RETRY_COUNT = 3;  // that the player is offered

    using OnLoadSuccess = Callback<const Asset&, const std::string&>;  // and the bundle's name
    using OnLoadFailed = Callback<const std::string&>;

    // Hands over one part of the asset, such as &Asset::sound.
    template <class T>
    void LoadAsset(AssetAddress address, T Asset::* part, Callback<T> success, Callback<> failed = {}) {
        Queue(std::move(address), {[=] { return bool(success); },
                                   [=](const Asset* asset) { asset ? success(asset->*part) : failed(); }});
    }
    // At once when the picture is in the pool, shown somewhere, or one of the `RecentPictures`.
    void LoadDecryptSprite(const std::string& assetBundleName, const std::string& assetName,
                           Callback<SpritePtr> success, Callback<> failed = {});
    // The same then holds for a picture that came another way.
    static void Remember(const AssetAddress& address, const SpritePtr& sprite);

    // Fills the pool with pictures, each from its own folder, behind the "connecting" overlay. The completion runs in any
    // case, at once when nothing is missing.
    void PreLoadCardRewardIconSprite(const std::map<std::string, std::string>& assetNameDict,
                                     Callback<> preLoadCompleted);
    // The same for pictures of one kind. Not called yet: a screen takes touches while its pictures come.
    void PreLoadCardListSprite(const std::vector<std::string>& assetNames, Callback<> preLoadCompleted);
    void PreLoadCharacterIconSprite(const std::vector<std::string>& assetNames, Callback<> preLoadCompleted);
    void PreLoadCardIconSprite(const std::vector<std::string>& assetNames, Callback<> preLoadCompleted);

    // Pictures that will be wanted soon: one by one, whenever nobody waits for another. The player never hears of those that
    // don't come.
    static Routine FetchBehind(Component& owner, std::string folder, std::vector<std::string> names);

    // Not called yet, like the next. Many at once, as they are stored: of each bundle the asset that is named.
    void DownloadAssets(const std::map<std::string, std::string>& downloadList, OnLoadSuccess success,
                        OnLoadFailed failed);
    // In place of all that waits: of each bundle the asset of its own name. Scenes come last, and only as bundles.
    void DownloadAssets(const std::map<std::string, uint32_t>& downloadList, OnLoadSuccess success,
                        OnLoadFailed failed);
    // Real seconds after which to ask again for what has failed before so often, since the line may come back. 0: never.
    // The server hasn't got it, or the player was asked about it: nobody asks until he wants it anew.
    double PauseAfterFailure(const std::string& bundle, size_t failuresBefore) const;
    size_t GetDownloadListCount() const { return _loadBundleList.size(); }
    Callback<> OnLoadComplete;  // once, when the queue has run to its end

    // Icons and list pictures that were shown once, by name and checksum. Whoever clears the cache clears it too.
    static inline std::map<std::string, SpritePtr> _preLoadSpritePool;

    void Update() override;
    void OnDestroy() override { _loadBundleList.clear(); }

  private:
    struct Asker {
        std::function<bool()> isThere;
        std::function<void(const Asset*)> hear;  // none: it cannot be had
        bool isInHaste = true;                   // the player is asked about a silent server
    };
    struct AssetBundleLoadData {
        AssetAddress address;
        std::vector<Asker> askers;
        int retryCount = 0;  // by the player
        std::unique_ptr<AssetLoad> load;
    };

    void Queue(AssetAddress address, Asker asker);
    void FetchAhead();
    void Answer();
    AssetBundleLoadData TakeFirst();
    void OnSuccess(const AssetBundleLoadData& done);
    void OnFailedSkip(const AssetBundleLoadData& done);
    void OnTimeOut();
    void OnFailed();
    void Ask(const char* title, const char* message, std::function<void()> ok, std::function<void()> cancel);
    void GoOn();
    void DownloadEnd();
    static void Tell(const std::vector<Asker>& askers, const Asset* asset);

    std::deque<AssetBundleLoadData> _loadBundleList;
    std::set<std::string> _givenUp;
    bool _isBusy = false;           // the queue's end is still to be told
    bool _isAsking = false;         // the player; nothing moves until the answer
    bool _isLeftInPeace = false;    // he wants no more questions while this scene lasts
    std::weak_ptr<void> _question;  // lives as long as somebody holds the answers
    std::vector<Callback<>> _preLoadCompleted;
    Ref<Object> _connecting;
};
