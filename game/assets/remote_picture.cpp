#include "game/assets/remote_picture.h"

#include "engine/scene/object.h"

void RemotePicture::Show(Image& image, ResourceManager::ResourceType type, const std::string& assetName,
                         Meanwhile meanwhile, Callback<> shown, Callback<> failed) {
    Forget(image);
    auto* request = image.object().Add<RemotePicture>();
    const auto show = [request, target = Ref(&image), shown](SpritePtr picture) {
        request->Destroy();
        if (!target) return;
        target->sprite = std::move(picture);
        target->SetEnabled(true);
        shown();
    };
    const auto fail = [request, failed] {
        request->Destroy();
        failed();
    };
    if (meanwhile == Hide) image.SetEnabled(false);
    ResourceManager::LoadAssetAsync<SpritePtr>(ResourceManager::GetResourcePath(type), assetName,
                                               {request, show}, {request, fail});
}

void RemotePicture::Forget(Image& image) {
    if (auto* request = image.object().Get<RemotePicture>()) request->Destroy();
}
