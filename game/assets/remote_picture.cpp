#include "game/assets/remote_picture.h"

#include "engine/scene/object.h"

void RemotePicture::Show(Image& image, ResourceManager::ResourceType type, const std::string& assetName,
                         Meanwhile meanwhile, std::function<void()> shown) {
    auto* self = image.object().GetOrAdd<RemotePicture>();
    if (meanwhile == Hide) image.SetEnabled(false);
    ResourceManager::LoadAssetAsync<SpritePtr>(
        self, ResourceManager::GetResourcePath(type), assetName,
        [self, request = ++self->latest_, target = Ref(&image), shown = std::move(shown)](SpritePtr picture) {
            if (request != self->latest_ || !target) return;
            target->sprite = std::move(picture);
            target->SetEnabled(true);
            if (shown) shown();
        });
}

void RemotePicture::Forget(Image& image) {
    if (auto* self = image.object().Get<RemotePicture>()) self->latest_++;
}
