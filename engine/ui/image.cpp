#include "engine/ui/image.h"

namespace {

// The part of a box that is covered when it fills from one side.
Box Part(const Box& box, Fill::From from, float amount) {
    Box part = box;
    if (from == Fill::From::Left || from == Fill::From::Right) part.size.x *= amount;
    if (from == Fill::From::Bottom || from == Fill::From::Top) part.size.y *= amount;
    if (from == Fill::From::Right) part.min.x = box.Max().x - part.size.x;
    if (from == Fill::From::Top) part.min.y = box.Max().y - part.size.y;
    return part;
}

}  // namespace

void Image::SetNativeSize() {
    if (sprite) object().SetSize(sprite->Size());
}

void Image::Draw(Painter& painter) {
    const SpritePtr& shown = instead ? instead : sprite;
    if (!shown || fillAmount <= 0) return;
    const Box box = object().Bounds();
    const bool isStretched = !(shown->border == Sides{}) && fillFrom < Fill::From::Clockwise;
    painter.blend = blend;
    if (!isStretched && fillAmount >= 1 && fillFade <= 0) return painter.Draw(*shown, box, color * tint);
    if (!isStretched) return painter.Draw(*shown, box, Fill{fillFrom, fillAmount, fillFade}, color * tint);
    if (fillAmount < 1) painter.PushClip(Part(box, fillFrom, fillAmount));
    painter.DrawSliced(*shown, box, color * tint);
    if (fillAmount < 1) painter.PopClip();
}
