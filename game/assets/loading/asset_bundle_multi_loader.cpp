#include "game/assets/loading/asset_bundle_multi_loader.h"

#include <algorithm>
#include <utility>

#include "engine/base/log.h"
#include "game/api/shell.h"
#include "game/assets/bundle_server.h"

namespace {

constexpr size_t mostInMemory = 32;  // bundles on their way, those included that the disk has yet to take

}  // namespace

bool AssetBundleMultiLoader::StanbyDownload(DownloadRequest request) {
    if (std::ranges::find(m_StanbyList, request.BundleName, &DownloadRequest::BundleName) !=
        m_StanbyList.end())
        return false;
    m_StanbyList.push_back(std::move(request));
    return true;
}

void AssetBundleMultiLoader::StartDownload() {
    m_IsDownloading = true;
    Reload();
}

void AssetBundleMultiLoader::Reload() {
    const auto isArriving = [](const Download& download) { return !download.load->HasArrived(); };
    while (m_IsDownloading && !m_StanbyList.empty() &&
           std::ranges::count_if(m_DownloadRequests, isArriving) < MAX_REQUEST &&
           m_DownloadRequests.size() < mostInMemory) {
        m_DownloadRequests.push_back({std::move(m_StanbyList.front())});
        m_StanbyList.pop_front();
        Begin(std::prev(m_DownloadRequests.end()));
    }
}

void AssetBundleMultiLoader::Begin(Downloads::iterator download) {
    download->waited = 0;
    download->load = BundleServer::Fetch(download->request.BundleName);
    download->load->then = [this, download] { Take(download); };
    download->load->arrived = [this] { Reload(); };
}

// Handlers may release this loader with all that it holds: what they are called for is taken out of it first.
void AssetBundleMultiLoader::Take(Downloads::iterator download) {
    Downloads done;
    done.splice(done.begin(), m_DownloadRequests, download);
    DownloadRequest& request = download->request;
    request.AssetBundle = download->load->Bundle();
    if (!request.AssetBundle) {
        DownloadErrorRequests.push_back(request);
        Report(request, request.Error, download->load->Error());
    } else if (request.DownloadComplete && request.Owner.IsThere())
        request.DownloadComplete(request);
    Reload();
}

void AssetBundleMultiLoader::RestartStalled() {
    Downloads stalled;
    for (auto next = m_DownloadRequests.begin(); next != m_DownloadRequests.end();) {
        const auto download = next++;
        download->waited += Game::Current().DeltaTime();
        if (download->waited >= TIME_LIMIT) stalled.splice(stalled.end(), m_DownloadRequests, download);
    }
    while (!stalled.empty() && !IsDestroyed()) {
        const auto download = stalled.begin();
        DownloadRequest& request = download->request;
        if (request.RetryCount++ < RETRY_COUNT) {
            m_DownloadRequests.splice(m_DownloadRequests.end(), stalled, download);
            Begin(download);
            continue;
        }
        DownloadErrorRequests.push_back(request);
        Report(request, request.Error, "通信がタイムアウトしました", "。");
        stalled.pop_front();
    }
}

void AssetBundleMultiLoader::Report(const DownloadRequest& request, const ErrorHandler& handler,
                                    const std::string& error, const char* end) {
    if (!request.Owner.IsThere()) return;
    if (handler)
        handler(request.BundleName, error);
    else
        Shell::Tell("通信エラー", error + end);
}

void AssetBundleMultiLoader::StanbyLoad(const DownloadRequest& downloaded,
                                        std::function<void(LoadRequest&)> success, ErrorHandler error) {
    m_LoadRequests.push_back({{downloaded, {}, std::move(success), std::move(error)}});
}

void AssetBundleMultiLoader::StartAssetBundleLoad() {
    if (std::exchange(m_IsLoading, true)) return;
    StepLoads();
}

void AssetBundleMultiLoader::StepLoads() {
    for (auto load = m_LoadRequests.begin(); load != m_LoadRequests.end(); ++load)
        if (!load->isStarted) Begin(load);
    if (!m_LoadRequests.empty()) return;
    m_IsLoading = false;
    if (const auto complete = std::exchange(AllLoadComplete, {})) complete();
}

void AssetBundleMultiLoader::Begin(Loads::iterator load) {
    struct Result {
        std::map<std::string, Asset> assets;
        std::string errors;
    };
    const auto result = std::make_shared<Result>();
    const DownloadRequest& from = load->request.Bundle;
    load->isStarted = true;
    load->task = BackgroundTask(
        [result, bundle = from.AssetBundle, name = from.BundleName, type = from.Type,
         isDecrypt = from.IsDecrypt] {
            for (const Package::File& file : bundle->Files()) {
                if (type != AssetKind::Any && type != file.kind) continue;
                Asset asset;
                const Outcome read =
                    ReadAsset(*bundle, file, isDecrypt ? AssetKind::Picture : file.kind, isDecrypt, asset);
                if (read)
                    result->assets.emplace(name + "/" + file.path, std::move(asset));
                else
                    result->errors += fmt::format("{}/{}: {}\n", name, file.path, read.error);
            }
        },
        [this, load, result] {
            if (!result->errors.empty()) Log::Error("{}", result->errors);
            Take(load, std::move(result->assets));
        });
}

void AssetBundleMultiLoader::Take(Loads::iterator load, std::map<std::string, Asset> assets) {
    Loads done;
    done.splice(done.begin(), m_LoadRequests, load);
    LoadRequest& request = load->request;
    request.LoadedAssets = std::move(assets);
    if (request.LoadedAssets.empty()) {
        LoadErrorRequests.push_back(request);
        Report(request.Bundle, request.Error, "アセットのロードに失敗しました。");
    } else if (request.LoadComplete && request.Bundle.Owner.IsThere())
        request.LoadComplete(request);
}

void AssetBundleMultiLoader::Update() {
    RestartStalled();
    Reload();
    if (m_IsDownloading && m_DownloadRequests.empty()) {
        m_IsDownloading = false;
        if (const auto complete = std::exchange(AllDownloadComplete, {})) complete();
    }
    if (m_IsLoading) StepLoads();
}

void AssetBundleMultiLoader::OnDestroy() {
    m_IsDownloading = m_IsLoading = false;
    m_StanbyList.clear();
    m_DownloadRequests.clear();
    m_LoadRequests.clear();
}
