#include "game/ui/widgets/toggle_image_changer.h"

void ToggleImageChanger::Awake() {
    if (!_toggle) _toggle = Get<Toggle>();
    if (!_image) _image = Get<Image>();
    if (!_toggle) return;
    _toggle->onChanged.Add(this, [this](bool on) { ChangeImage(on); });
    ChangeImage(_toggle->on);
}
