// Puts a picture of the resource server into an image, once it is there. Of several that an image was to show, as in
// the cells of a list that are used again, only the last one ever appears:
//
//     RemotePicture::Show(*_icon, ResourceManager::Icon, "icon_" + card.resource_name);
#pragma once

#include "engine/ui/image.h"
#include "game/assets/resource_manager.h"

class RemotePicture : public Component {
    FIELDS(RemotePicture, Component, )

    enum Meanwhile { Hide, Keep };  // what the image does until then

    // `shown` runs when the picture is in place.
    static void Show(Image& image, ResourceManager::ResourceType type, const std::string& assetName,
                     Meanwhile meanwhile = Hide, std::function<void()> shown = {});
    // For an image that is to show something else: what is still on its way is forgotten.
    static void Forget(Image& image);

  private:
    int latest_ = 0;  // request
};
