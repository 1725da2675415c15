// Puts a picture of the resource server into an image, once it is there; at once when it is known already:
//
//     RemotePicture::Show(*_icon, ResourceManager::Icon, "icon_" + card.resource_name);
//
// Of several that an image was to show, as in the cells of a list that are used again, only the last one counts: the
// others never appear, and are not fetched either. The component is the request, and stands beside the image while the
// picture is on its way. After a failure it asks a few times more, since the line may come back; never for what the server
// hasn't got.
#pragma once

#include "engine/scene/routine.h"
#include "engine/ui/image.h"
#include "game/assets/resource_manager.h"

class RemotePicture : public Component {
    FIELDS(RemotePicture, Component, )

    // What the image does until its picture is there, and for good when that cannot be had.
    enum Meanwhile { Hide, Keep };

    // One of the two calls is made, once: a picture that comes after `failed` is only shown.
    static void Show(Image& image, ResourceManager::ResourceType type, const std::string& assetName,
                     Meanwhile meanwhile = Hide, Callback<> shown = {}, Callback<> failed = {});
    // For what is no image, such as a film: `take` puts the picture there. The request stands on the object.
    static void Fetch(Object& object, ResourceManager::ResourceType type, const std::string& assetName,
                      Callback<SpritePtr> take, Callback<> shown = {}, Callback<> failed = {});
    // For an image that is to show something else: what is still on its way is forgotten.
    static void Forget(Image& image);

  private:
    void Ask();
    void Fail();
    Routine AskLater();

    std::string folder_, name_;
    Callback<SpritePtr> take_;
    Callback<> shown_, failed_;
    size_t failures_ = 0;
};
