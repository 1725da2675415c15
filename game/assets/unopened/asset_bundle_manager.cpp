#include "game/assets/unopened/asset_bundle_manager.h"

#include "engine/base/json.h"
#include "engine/base/log.h"
#include "game/assets/bundle_server.h"
#include "game/data/game_settings.h"

namespace {

constexpr const char* manifestFile = "AssetBundleManifest";

std::string ManifestBundle() { return std::string(GameSettings::GetPlatformName()); }

}  // namespace

void AssetBundleManager::Awake() {
    SingletonMono::Awake();
    Game::Current().Keep(object());
}

AssetBundleManager::Operation AssetBundleManager::Initialize() {
    Hold(ManifestBundle());
    return Begin({ManifestBundle(), manifestFile});
}

AssetBundleManager::Operation AssetBundleManager::LoadAssetAsync(AssetAddress address,
                                                                 bool checkDependencies) {
    if (!m_AssetBundleManifest) {
        Log::Error("Please initialize AssetBundleManifest by calling AssetBundleManager.Initialize()");
        return nullptr;
    }
    address.bundle = RemapVariantName(address.bundle);
    LoadedAssetBundle& bundle = Hold(address.bundle);
    if (checkDependencies && bundle.dependencies.empty())
        for (const std::string& needed : m_AssetBundleManifest->GetAllDependencies(address.bundle)) {
            Log::Info("{} に --------- 依存関係にあるアセットバンドル : {}", address.bundle, needed);
            Hold(bundle.dependencies.emplace_back(RemapVariantName(needed)));
        }
    return Begin(std::move(address));
}

std::string AssetBundleManager::RemapVariantName(const std::string& name) const {
    return m_AssetBundleManifest ? m_AssetBundleManifest->RemapVariantName(name, m_ActiveVariants) : name;
}

AssetBundleManager::LoadedAssetBundle& AssetBundleManager::Hold(const std::string& name) {
    LoadedAssetBundle& bundle = m_LoadedAssetBundles[name];
    bundle.m_ReferencedCount++;
    if (bundle.load) return bundle;
    const std::string url = BundleServer::Url(name);
    Log::Info("ダウンロード開始 : URL : {} : bundlename : {}", url, name);
    bundle.load = name == ManifestBundle() ? std::make_unique<BundleLoad>(url) : BundleServer::Fetch(name);
    bundle.load->then = [this, name] { Take(name); };
    return bundle;
}

void AssetBundleManager::Take(const std::string& name) {
    const BundleLoad& load = *m_LoadedAssetBundles.at(name).load;
    std::string error;
    if (!load.Bundle())
        error = fmt::format("Failed downloading bundle {} from {}: {}", name, BundleServer::Url(name),
                            load.Error());
    else if (name == ManifestBundle()) {
        std::string text;
        AssetBundleManifest manifest;
        if (load.Bundle()->Read(manifestFile, AssetKind::Any, text) && ReadJson(text, manifest))
            m_AssetBundleManifest = std::move(manifest);
        else
            error = name + " is not a valid asset bundle.";
    }
    if (error.empty()) return Log::Info("{}のダウンロード完了", name);
    m_DownloadingErrors[name] = error;
    Forget(name);
}

std::shared_ptr<const Package> AssetBundleManager::GetLoadedAssetBundle(const std::string& name,
                                                                        std::string& error) const {
    const auto look = [&](const std::string& each) -> std::shared_ptr<const Package> {
        if (const auto failed = m_DownloadingErrors.find(each); failed != m_DownloadingErrors.end()) {
            error = failed->second;
            return nullptr;
        }
        const auto found = m_LoadedAssetBundles.find(each);
        if (found != m_LoadedAssetBundles.end()) return found->second.load->Bundle();
        error = each + " is not loaded.";
        return nullptr;
    };
    error.clear();
    std::shared_ptr<const Package> bundle = look(name);
    if (!bundle) return nullptr;
    for (const std::string& needed : m_LoadedAssetBundles.at(name).dependencies)
        if (!look(needed)) return error.empty() ? nullptr : bundle;
    return bundle;
}

void AssetBundleManager::UnloadAssetBundle(const std::string& name) {
    const auto found =
        m_LoadedAssetBundles.find(m_LoadedAssetBundles.contains(name) ? name : RemapVariantName(name));
    if (found == m_LoadedAssetBundles.end()) return;
    if (const int left = --found->second.m_ReferencedCount; left > 0)
        return Log::Info(" 参照が複数あるので、Unload出来ません {}", left);
    Forget(found->first);
}

void AssetBundleManager::Forget(const std::string& name) {
    if (const auto entry = m_LoadedAssetBundles.extract(name))
        for (const std::string& needed : entry.mapped().dependencies) UnloadAssetBundle(needed);
}

void AssetBundleManager::CleanDownloadingData(const std::string& name) {
    m_DownloadingErrors.try_emplace(name, " Failed downloading ");
    Log::Info("Unload AssetBundle Name : {}", name);
    Forget(name);
}

AssetBundleManager::Operation AssetBundleManager::Begin(AssetAddress address) {
    const auto operation = std::make_shared<AssetBundleLoadOperation>();
    operation->address_ = std::move(address);
    return m_InProgressOperations.emplace_back(operation);
}

void AssetBundleManager::Update() {
    std::erase_if(m_InProgressOperations, [this](const auto& operation) {
        const AssetAddress& address = operation->address_;
        const auto bundle = GetLoadedAssetBundle(address.bundle, operation->m_DownloadingError);
        if (bundle && !address.name.empty())
            operation->m_Request.emplace(bundle, bundle->FindNamed(address.name, address.kind));
        return operation->isOver_ = bundle || !operation->m_DownloadingError.empty();
    });
}
