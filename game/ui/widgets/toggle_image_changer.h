// Gives a toggle one picture for on and one for off.
#pragma once

#include "engine/ui/widgets/toggle.h"

class ToggleImageChanger : public Component {
    FIELDS(ToggleImageChanger, Component,
        (SpritePtr, _onImage)
        (SpritePtr, _offImage)
        (Ref<Toggle>, _toggle)   // if these two aren't set, those on the same object
        (Ref<Image>, _image))

    void Awake() override;
    void ChangeImage(bool on) {
        if (_image) _image->sprite = on ? _onImage : _offImage;
    }
};
