#include "game/assets/remote_picture.h"

#include "engine/base/text.h"
#include "engine/scene/object.h"
#include "game/assets/loading/asset_bundle_loader.h"

namespace {

constexpr double pauses[] = {3, 6, 12};  // real seconds after each failure

}  // namespace

void RemotePicture::Show(Image& image, ResourceManager::ResourceType type, const std::string& assetName,
                         Meanwhile meanwhile, Callback<> shown, Callback<> failed) {
    Forget(image);
    if (meanwhile == Hide) image.SetEnabled(false);
    image.object().Add<RemotePicture>()->Ask(&image, ResourceManager::GetResourcePath(type), assetName,
                                             std::move(shown), std::move(failed));
}

void RemotePicture::Ask(Ref<Image> image, const std::string& folder, const std::string& name,
                        Callback<> shown, Callback<> failed) {
    const auto show = [this, image, shown](SpritePtr picture) {
        Destroy();
        if (!image) return;
        image->sprite = std::move(picture);
        image->SetEnabled(true);
        shown();
    };
    const auto fail = [=, this] {
        if (AssetBundleLoader::Instance()->IsGivenUp(folder + ToLower(name)))
            Destroy();
        else
            AskLater(image, folder, name, failed ? Callback<>() : shown);
        failed();
    };
    ResourceManager::LoadAssetAsync<SpritePtr>(folder, name, {this, show}, {this, fail});
}

Routine RemotePicture::AskLater(Ref<Image> image, std::string folder, std::string name, Callback<> shown) {
    if (failures_ == std::size(pauses)) co_return Destroy();
    co_await RealSeconds(pauses[failures_++]);
    Ask(image, folder, name, shown, {});
}

void RemotePicture::Forget(Image& image) {
    if (auto* request = image.object().Get<RemotePicture>()) request->Destroy();
}
