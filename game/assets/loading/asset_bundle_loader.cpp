#include "game/assets/loading/asset_bundle_loader.h"

#include <algorithm>
#include <utility>

#include "engine/base/log.h"
#include "engine/files/preferences.h"
#include "engine/scene/template.h"
#include "game/api/shell.h"
#include "game/assets/bundle_server.h"
#include "game/assets/resource_manager.h"

namespace {

constexpr const char* overlay = "Common/Prefabs/Connect/ConnectingCanvas";
constexpr size_t loadsAtOnce = 6;

// A picture that changed on the server has another checksum.
std::string PoolKey(const std::string& bundleName, const std::string& assetName) {
    return fmt::format("{}{}", assetName, BundleServer::GetCRC(bundleName));
}

bool BelongsInPool(std::string_view assetName) {
    static constexpr std::string_view kinds[] = {"icon_", "list_", "item_"};
    return std::ranges::any_of(kinds,
                               [&](std::string_view kind) { return assetName.find(kind) != assetName.npos; });
}

std::map<std::string, std::string> InFolderOf(ResourceManager::ResourceType type,
                                              const std::vector<std::string>& assetNames) {
    std::map<std::string, std::string> folders;
    for (const std::string& name : assetNames) folders[name] = ResourceManager::GetResourcePath(type);
    return folders;
}

}  // namespace

void AssetBundleLoader::LoadAsset(AssetBundleLoadData data) {
    if (_loadBundleList.empty()) _timeLeft = TIME_OUT_LIMIT;
    _loadBundleList.push_back(std::move(data));
    FetchAhead();
}

void AssetBundleLoader::LoadDecryptSprite(Component* owner, const std::string& assetBundleName,
                                          const std::string& assetName,
                                          std::function<void(SpritePtr)> success,
                                          std::function<void()> failed) {
    const std::string key = PoolKey(assetBundleName, assetName);
    if (const auto known = _preLoadSpritePool.find(key); known != _preLoadSpritePool.end())
        return success(SpritePtr(known->second));
    LoadAsset({.assetBundleName = assetBundleName,
               .assetName = assetName,
               .kind = AssetKind::Picture,
               .isDecrypt = true,
               .listener = owner,
               .success =
                   [=](Asset& asset) {
                       if (BelongsInPool(assetName)) _preLoadSpritePool[key] = asset.sprite;
                       success(asset.sprite);
                   },
               .failed = std::move(failed)});
}

void AssetBundleLoader::PreLoadCardListSprite(Component* owner, const std::vector<std::string>& assetNames,
                                              std::function<void()> preLoadCompleted) {
    PreLoadCardRewardIconSprite(owner, InFolderOf(ResourceManager::List, assetNames),
                                std::move(preLoadCompleted));
}

void AssetBundleLoader::PreLoadCharacterIconSprite(Component* owner,
                                                   const std::vector<std::string>& assetNames,
                                                   std::function<void()> preLoadCompleted) {
    PreLoadCardRewardIconSprite(owner, InFolderOf(ResourceManager::CharacterIcon, assetNames),
                                std::move(preLoadCompleted));
}

void AssetBundleLoader::PreLoadCardIconSprite(Component* owner, const std::vector<std::string>& assetNames,
                                              std::function<void()> preLoadCompleted) {
    PreLoadCardRewardIconSprite(owner, InFolderOf(ResourceManager::Icon, assetNames),
                                std::move(preLoadCompleted));
}

void AssetBundleLoader::PreLoadCardRewardIconSprite(Component* owner,
                                                    const std::map<std::string, std::string>& assetNameDict,
                                                    std::function<void()> preLoadCompleted) {
    bool isMissing = false;
    for (const auto& [name, folder] : assetNameDict) {
        if (_preLoadSpritePool.contains(PoolKey(folder + name, name))) continue;
        LoadDecryptSprite(owner, folder + name, name, [](const SpritePtr&) {});
        isMissing = true;
    }
    if (!isMissing) return preLoadCompleted();
    _preLoadCompleted.push_back({owner, std::move(preLoadCompleted)});
    if (!_connecting && Templates::Has(overlay)) _connecting = Templates::Create(overlay);
}

void AssetBundleLoader::Update() {
    Answer();
    if (_isAsking || _loadBundleList.empty()) return;
    _timeLeft -= Game::Current().DeltaTime();
    if (_timeLeft < 0) OnTimeOut();
}

// Bundles come several at once; what is in them is handed over in turn.
void AssetBundleLoader::FetchAhead() {
    for (size_t i = 0; i < std::min(loadsAtOnce, _loadBundleList.size()); i++) {
        AssetBundleLoadData& next = _loadBundleList[i];
        if (next.load || !next.listener.IsThere()) continue;
        next.load =
            std::make_unique<AssetLoad>(next.assetBundleName, next.assetName, next.kind, next.isDecrypt);
        next.load->then = [this] { Answer(); };
    }
}

void AssetBundleLoader::Answer() {
    while (!_isAsking && !_loadBundleList.empty()) {
        const AssetBundleLoadData& first = _loadBundleList.front();
        if (!first.listener.IsThere())
            Skip();
        else if (!first.load || !first.load->IsDone())
            break;
        else if (first.load->Error().empty())
            OnSuccess(&first.load->Result());
        else
            OnFailedSkip();
    }
    FetchAhead();
}

// The first one is over, with nothing in hand when it was passed over.
void AssetBundleLoader::OnSuccess(Asset* asset) {
    const AssetBundleLoadData done = std::move(_loadBundleList.front());
    _loadBundleList.pop_front();
    _timeLeft = TIME_OUT_LIMIT;
    if (asset) {
        Preferences::Shared().SetText(done.assetBundleName,
                                      std::to_string(BundleServer::GetCRC(done.assetBundleName)));
        done.success(*asset);
    }
    if (_loadBundleList.empty()) DownloadEnd();
}

void AssetBundleLoader::OnTimeOut() {
    AssetBundleLoadData& first = _loadBundleList.front();
    Log::Error("{} 秒経過しましたので、タイムアウトです : バンドル名 : {} : 元リソース名 : {}",
               TIME_OUT_LIMIT, first.assetBundleName, first.assetName);
    if (first.retryCount >= RETRY_COUNT) return OnFailed();
    Ask("タイムアウト", "接続がタイムアウトしました。\n再接続しますか？", &AssetBundleLoader::ReLoad,
        &AssetBundleLoader::OnFailed);
}

void AssetBundleLoader::ReLoad() {
    AssetBundleLoadData& first = _loadBundleList.front();
    first.retryCount++;
    first.load.reset();
    _timeLeft = TIME_OUT_LIMIT;
    FetchAhead();
}

void AssetBundleLoader::OnFailed() {
    Report(_loadBundleList.front());
    if (!_loadBundleList.empty())
        Ask("エラー", "ダウンロードに失敗しました。", &AssetBundleLoader::Skip, &AssetBundleLoader::GiveUp);
}

// Of a bundle that cannot be had, the log is enough: the screen shows a blank.
void AssetBundleLoader::OnFailedSkip() {
    const AssetBundleLoadData& first = _loadBundleList.front();
    Log::Error("{}のダウンロードに失敗 \nもしくは{}アセットの取得に失敗しました。 : {}",
               first.assetBundleName, first.assetName, first.load->Error());
    Report(first);
    if (!_loadBundleList.empty()) Skip();
}

void AssetBundleLoader::Report(const AssetBundleLoadData& data) {
    // It may end the scene, and with it all that waits here.
    const std::function<void()> failed = data.failed;
    if (failed && data.listener.IsThere()) failed();
}

void AssetBundleLoader::GiveUp() {
    Report(_loadBundleList.front());
    _loadBundleList.clear();
    DownloadEnd();
}

void AssetBundleLoader::DownloadEnd() {
    if (IsDestroyed()) return;
    if (_connecting) _connecting->Destroy();
    for (const Completion& completion : std::exchange(_preLoadCompleted, {}))
        if (completion.listener.IsThere()) completion.run();
}

void AssetBundleLoader::Ask(const char* title, const char* message, void (AssetBundleLoader::*ok)(),
                            void (AssetBundleLoader::*cancel)()) {
    _isAsking = true;
    if (_connecting) _connecting->SetActive(false);  // it lies over all that could be touched
    const auto answer = [this](void (AssetBundleLoader::*decision)()) {
        return Callback<>(this, [this, decision] {
            _isAsking = false;
            if (_connecting) _connecting->SetActive(true);
            (this->*decision)();
        });
    };
    Shell::Ask(title, message, answer(ok), answer(cancel));
}
