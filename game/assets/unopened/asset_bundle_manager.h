// Keeps bundles open by name, with those that they need, until the last who asked has let go: for code whose bundles
// depend on each other or come in variants, and so need the manifest. It outlives scene changes.
#pragma once

#include <map>
#include <optional>

#include "engine/files/bundle_load.h"
#include "engine/scene/singleton_mono.h"
#include "game/assets/asset.h"
#include "game/assets/unopened/asset_bundle_manifest.h"

// A routine may wait for it.
class AssetBundleLoadOperation {
  public:
    bool IsDone() const { return m_Request ? m_Request->IsDone() : isOver_; }
    const Asset* GetAsset() const { return m_Request ? m_Request->Result() : nullptr; }

    std::string m_DownloadingError;

  private:
    friend class AssetBundleManager;
    AssetAddress address_;
    std::optional<AssetLoad> m_Request;
    bool isOver_ = false;  // nothing is to be read
};

class AssetBundleManager : public SingletonMono<AssetBundleManager> {
    FIELDS(AssetBundleManager, SingletonMono<AssetBundleManager>, )

    using Operation = std::shared_ptr<const AssetBundleLoadOperation>;

    std::vector<std::string> m_ActiveVariants;  // the best first

    Operation Initialize();  // fetches the manifest, once and past the cache
    // None without the manifest. Each call holds the bundle until one UnloadAssetBundle.
    Operation LoadAssetAsync(AssetAddress address, bool checkDependencies);
    // None until it has come with all that it needs.
    std::shared_ptr<const Package> GetLoadedAssetBundle(const std::string& name, std::string& error) const;
    void UnloadAssetBundle(const std::string& name);

    void CleanDownloadingData(const std::string& name);  // lets go whoever holds it, and counts it as failed
    void ClearDownloadingErrors() { m_DownloadingErrors.clear(); }

    void Awake() override;
    void Update() override;

  private:
    struct LoadedAssetBundle {
        std::unique_ptr<BundleLoad> load;
        int m_ReferencedCount = 0;
        std::vector<std::string> dependencies;  // each held once for it
    };

    LoadedAssetBundle& Hold(const std::string& name);
    void Take(const std::string& name);
    void Forget(const std::string& name);
    Operation Begin(AssetAddress address);
    std::string RemapVariantName(const std::string& name) const;

    std::optional<AssetBundleManifest> m_AssetBundleManifest;
    std::map<std::string, LoadedAssetBundle> m_LoadedAssetBundles;  // and those on their way
    std::map<std::string, std::string> m_DownloadingErrors;
    std::vector<std::shared_ptr<AssetBundleLoadOperation>> m_InProgressOperations;
};
