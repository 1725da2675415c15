#include "game/assets/unopened/resource_load_async_monitor.h"

#include <utility>

void ResourceLoadAsyncMonitor::Add(std::unique_ptr<AssetLoad> op, AssetKind type, std::string path,
                                   OnLoadedAssetAsync callback) {
    if (!op) return callback(path, type, nullptr);
    ResourceLoadAsyncMonitor& monitor = *Instance();
    Game::Current().Keep(monitor.object());
    monitor.m_Targets.push_back({std::move(op), type, std::move(path), std::move(callback)});
}

void ResourceLoadAsyncMonitor::Update() {
    std::vector<MonitorTarget> finished;
    for (MonitorTarget& target : std::exchange(m_Targets, {}))
        (target.op->IsDone() ? finished : m_Targets).push_back(std::move(target));
    for (const MonitorTarget& target : finished)
        target.callback(target.path, target.type, target.op->Result());
}
