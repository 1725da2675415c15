// Fetches many bundles at once and then loads all that is in them: queue with StanbyDownload, set AllDownloadComplete,
// call StartDownload; queue what has arrived with StanbyLoad, set AllLoadComplete, call StartAssetBundleLoad. It goes
// with its scene.
#pragma once

#include <deque>
#include <list>
#include <map>
#include <string>
#include <vector>

#include "engine/files/bundle_cache.h"
#include "engine/scene/singleton_mono.h"
#include "game/assets/asset.h"
#include "game/assets/loading/listener.h"

class AssetBundleMultiLoader : public SingletonMono<AssetBundleMultiLoader> {
    FIELDS(AssetBundleMultiLoader, SingletonMono<AssetBundleMultiLoader>, )

    static constexpr float TIME_LIMIT = 30;  // seconds of game time for each attempt
    static constexpr int RETRY_COUNT = 3;

    // Without one, a message tells the player.
    using ErrorHandler = std::function<void(const std::string& bundleName, const std::string& error)>;

    struct DownloadRequest {
        std::string BundleName;
        std::string Prefix;  // these two say under which names the caller keeps the assets
        int PathCount = -1;
        AssetKind Type = AssetKind::Any;  // what to load from it later
        bool IsDecrypt = false;           // it holds encrypted pictures
        Listener Owner;
        std::function<void(const DownloadRequest&)> DownloadComplete;
        ErrorHandler Error;

        std::shared_ptr<const Package> AssetBundle;  // once it is there
        int RetryCount = 0;
    };

    struct LoadRequest {
        DownloadRequest Bundle;
        std::map<std::string, Asset> LoadedAssets;  // by path, which begins with the bundle's name
        std::function<void(LoadRequest&)> LoadComplete;
        ErrorHandler Error;
    };

    int MAX_REQUEST = 6;  // downloads at once

    // Refused when a bundle of that name is waiting already.
    bool StanbyDownload(DownloadRequest request);
    void StartDownload();
    size_t DownloadCount() const { return m_StanbyList.size(); }  // still waiting

    void StanbyLoad(const DownloadRequest& downloaded, std::function<void(LoadRequest&)> success,
                    ErrorHandler error = {});
    void StartAssetBundleLoad();

    // Each runs once, at the end of its side, failures or not.
    std::function<void()> AllDownloadComplete;
    std::function<void()> AllLoadComplete;
    // What failed for good; callers may clear them.
    std::vector<DownloadRequest> DownloadErrorRequests;
    std::vector<LoadRequest> LoadErrorRequests;

    void Release() { object().Destroy(); }

    void Update() override;
    void OnDestroy() override;

  private:
    struct Download {
        DownloadRequest request;
        std::unique_ptr<BundleLoad> load;
        float waited = 0;  // in this attempt
    };
    struct Load {
        LoadRequest request;
        BackgroundTask task;
        bool isStarted = false;
    };
    using Downloads = std::list<Download>;
    using Loads = std::list<Load>;

    void Reload();
    void Begin(Downloads::iterator download);
    void Take(Downloads::iterator download);
    void RestartStalled();
    void StepLoads();
    void Begin(Loads::iterator load);
    void Take(Loads::iterator load, std::map<std::string, Asset> assets);
    static void Report(const DownloadRequest& request, const ErrorHandler& handler, const std::string& error,
                       const char* end = "");

    std::deque<DownloadRequest> m_StanbyList;
    Downloads m_DownloadRequests;  // running
    Loads m_LoadRequests;
    bool m_IsDownloading = false, m_IsLoading = false;
};
