#include "game/tools/viewer/asset_bundle_auto_loader.h"

#include "game/tools/development_scene.h"
#include "game/tools/viewer/auto_loader.h"

namespace battle {

namespace {

void GoTo(const char* scene) {
    if (const Outcome opened = DevelopmentScene::Open(scene); !opened) Log::Error("{}", opened.error);
}

}  // namespace

void AssetBundleAutoLoader::Open(std::string rootDirectory) {
    AssetBundleRootDirectory = std::move(rootDirectory);
    GoTo("AssetBundleLoader");
}

void AssetBundleAutoLoader::Start() {
    IsLoadedAssetBundle = true;
    GoTo(AutoLoader::SceneName);
}

}  // namespace battle
