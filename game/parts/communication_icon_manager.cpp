#include "game/parts/communication_icon_manager.h"

#include <fmt/format.h>

#include "game/assets/remote_picture.h"

void CommunicationIconManager::SetIcon(int id, int point, bool isRelease) {
    _mstCharacterId = id;
    _communicationPoint = point;
    _icon->object().SetActive(true);
    RemotePicture::Show(*_icon->Get<Image>(), ResourceManager::CharacterIcon,
                        fmt::format("icon_{:03}_{:02}", id, isRelease ? 1 : 2), RemotePicture::Keep);
}

void CommunicationIconManager::SetIcon(SpritePtr sprite) {
    Image& image = *_icon->Get<Image>();
    RemotePicture::Forget(image);
    image.sprite = std::move(sprite);
}
