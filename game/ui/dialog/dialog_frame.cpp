#include "game/ui/dialog/dialog_frame.h"

#include "game/audio/sound_name.h"
#include "game/ui/object_util.h"

namespace {

struct ButtonLook {
    std::string_view sprite;
    std::string_view se;  // empty: the template's own
};
constexpr ButtonLook looks[] = {
    {"Common/Sprites/Btn/pop_cancel", SoundName::Cancel},
    {"Common/Sprites/Btn/pop_close"},
    {"Common/Sprites/Btn/pop_correct"},
    {"Common/Sprites/Btn/pop_ok"},
    {"Common/Sprites/Btn/pop_regist"},
    {"Common/Sprites/Btn/pop_skip"},
    {"Common/Sprites/Btn/pop_start"},
    {"Common/Sprites/Btn/pop_use"},
    {"Common/Sprites/Btn/pop_next"},
    {"Common/Sprites/Btn/pop_get", SoundName::Get},
    {"Common/Sprites/Btn/pop_retire"},
    {"Common/Sprites/Btn/pop_henkan"},
    {"Common/Sprites/Btn/pop_begin"},
    {"Common/Sprites/Btn/pop_link"},
    {"Common/Sprites/Btn/pop_again"},
    {"Common/Sprites/Btn/pop_back", SoundName::Cancel},
    {"Common/Sprites/Btn/pop_discard", SoundName::Cancel},
};
constexpr float buttonDistance = 120;

}  // namespace

void DialogFrame::SetAnchor(Vec2 rightTop, Vec2 leftBottom) {
    Rect rect = _base->GetRect();
    rect.SetOffsets(leftBottom, rightTop);
    _base->SetRect(rect);
}

ButtonManager* DialogFrame::AddButton(ButtonType type, ButtonPosition pos, Callback<> callback) {
    const auto number = static_cast<size_t>(type);
    const ButtonLook look = number < std::size(looks) ? looks[number] : ButtonLook{};
    const float x = pos == ButtonPosition::Left    ? -buttonDistance
                    : pos == ButtonPosition::Right ? buttonDistance
                                                   : 0;
    Object* object = ObjectUtil::AddChild(_buttonParent.Get(), _buttonBasePrefab, {x, 0, 0});
    auto* button = object ? object->Get<ButtonManager>() : nullptr;
    if (!button) return nullptr;
    if (number < std::size(looks)) object->name = EnumNames(type)[number];
    if (callback) button->onClick.Add(button, [callback] { callback(); });
    if (!look.se.empty()) button->ChangeSe(std::string(look.se));
    if (Image* image = object->Get<Image>()) {
        image->sprite = look.sprite.empty() ? nullptr : Sprite::Find(look.sprite);
        image->SetNativeSize();
    }
    return button;
}
