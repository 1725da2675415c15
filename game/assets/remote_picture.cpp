#include "game/assets/remote_picture.h"

#include "engine/base/text.h"
#include "engine/scene/object.h"
#include "game/assets/loading/asset_bundle_loader.h"

void RemotePicture::Show(Image& image, ResourceManager::ResourceType type, const std::string& assetName,
                         Meanwhile meanwhile, Callback<> shown, Callback<> failed) {
    if (meanwhile == Hide) image.SetEnabled(false);
    const auto put = [&image](SpritePtr picture) {
        image.sprite = std::move(picture);
        image.SetEnabled(true);
    };
    Fetch(image.object(), type, assetName, {&image, put}, std::move(shown), std::move(failed));
}

void RemotePicture::Fetch(Object& object, ResourceManager::ResourceType type, const std::string& assetName,
                          Callback<SpritePtr> take, Callback<> shown, Callback<> failed) {
    if (auto* earlier = object.Get<RemotePicture>()) earlier->Destroy();
    auto& request = *object.Add<RemotePicture>();
    request.folder_ = ResourceManager::GetResourcePath(type);
    request.name_ = assetName;
    request.take_ = std::move(take);
    request.shown_ = std::move(shown);
    request.failed_ = std::move(failed);
    request.Ask();
}

void RemotePicture::Ask() {
    const auto show = [this](SpritePtr picture) {
        Destroy();
        take_(std::move(picture));
        shown_();
    };
    ResourceManager::LoadAssetAsync<SpritePtr>(folder_, name_, {this, show}, {this, [this] { Fail(); }});
}

void RemotePicture::Fail() {
    AskLater();
    if (failed_) shown_ = {};
    failed_.Once();
}

Routine RemotePicture::AskLater() {
    const double pause =
        AssetBundleLoader::Instance()->PauseAfterFailure(folder_ + ToLower(name_), failures_++);
    if (pause == 0) co_return Destroy();
    co_await RealSeconds(pause);
    Ask();
}

void RemotePicture::Forget(Image& image) {
    if (auto* request = image.object().Get<RemotePicture>()) request->Destroy();
}
