// Fetches many bundles at once and then loads all that is in them: queue with StandbyDownload, set AllDownloadComplete,
// call StartDownload; queue what has arrived with StandbyLoad, set AllLoadComplete, call StartAssetBundleLoad. It goes
// with its scene.
#pragma once

#include <deque>
#include <list>
#include <map>
#include <string>
#include <vector>

#include "engine/files/bundle_load.h"
#include "engine/scene/callback.h"
#include "engine/scene/singleton_mono.h"
#include "game/assets/asset.h"

class AssetBundleMultiLoader : public SingletonMono<AssetBundleMultiLoader> {
    FIELDS(AssetBundleMultiLoader, SingletonMono<AssetBundleMultiLoader>, )

    // The bundle's name and the error. Without one, a message tells the player.
    using ErrorHandler = Callback<const std::string&, const std::string&>;

    struct DownloadRequest {
        std::string BundleName;
        std::string Prefix;  // these two say under which names the caller keeps the assets
        int PathCount = -1;
        AssetKind Type = AssetKind::Any;  // what to load from it later
        bool IsDecrypt = false;           // it holds encrypted pictures
        double Patience = 0;              // real seconds for which it waits for a server to come back
        Callback<const DownloadRequest&> DownloadComplete;
        ErrorHandler Error;

        std::shared_ptr<const Package> AssetBundle;  // once it is there
        std::string CacheError;                      // why this device could not keep it
    };

    struct LoadRequest {
        DownloadRequest Bundle;
        std::map<std::string, Asset> LoadedAssets;  // by path, which begins with the bundle's name
        Callback<LoadRequest&> LoadComplete;
        ErrorHandler Error;
    };

    static inline int MAX_REQUEST = 6;  // downloads at once; what a developer sets holds in later scenes too

    // Refused when a bundle of that name is waiting already.
    bool StandbyDownload(DownloadRequest request);
    void StartDownload();
    size_t DownloadCount() const { return m_StandbyList.size(); }  // still waiting
    // Since the server last sent a bundle. What it says it hasn't got counts for none.
    int FailuresInARow() const { return m_FailuresInARow; }

    void StandbyLoad(const DownloadRequest& downloaded, Callback<LoadRequest&> success,
                     ErrorHandler error = {});
    void StartAssetBundleLoad();

    // Each runs once, at the end of its side, failures or not.
    Callback<> AllDownloadComplete;
    Callback<> AllLoadComplete;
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
    };
    struct Load {
        LoadRequest request;
        BackgroundTask task;
        bool isStarted = false;
    };
    using Downloads = std::list<Download>;
    using Loads = std::list<Load>;

    void Reload();
    void Take(Downloads::iterator download);
    void StepLoads();
    void Begin(Loads::iterator load);
    void Take(Loads::iterator load, std::map<std::string, Asset> assets);

    std::deque<DownloadRequest> m_StandbyList;
    Downloads m_DownloadRequests;  // running
    Loads m_LoadRequests;
    std::map<std::string, int> m_AllRequest;  // how often each name was queued
    int m_FailuresInARow = 0;
    bool m_IsDownloading = false, m_IsLoading = false;
};
