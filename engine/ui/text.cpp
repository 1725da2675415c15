#include "engine/ui/text.h"

#include "engine/draw/painter.h"

// The colour of a plain text is left to drawing, so that a fade does not set it anew.
TextStyle Text::Style() const {
    return {.size = size,
            .color = rich ? color.WithAlpha(1) : Color{},
            .bold = bold,
            .rich = rich,
            .wrap = wrap,
            .align = align,
            .overflow = overflow,
            .lineSpacing = lineSpacing,
            .outline = outline,
            .outlineColor = outlineColor,
            .shadow = shadow,
            .shadowColor = shadowColor};
}

const TextLayout& Text::SetIn(Vec2 space, Set& set) {
    TextStyle style = Style();
    if (!set.layout || set.text != text || !(set.space == space) || !(set.style == style)) {
        set.layout.emplace(text, style, space);
        set.text = text;
        set.style = std::move(style);
        set.space = space;
    }
    return *set.layout;
}

const TextLayout& Text::Layout() { return SetIn(object().Size(), shown_); }

float Text::PreferredWidth() { return SetIn({}, unwrapped_).Size().x; }
float Text::PreferredHeight() {
    return text.empty() ? 0 : SetIn({object().Size().x, 0}, unlimited_).Size().y;
}

Vec2 Text::UpperLeft() const {
    const Box box = object().Bounds();
    return {box.min.x, box.Max().y};
}

Box Text::DrawnBox() {
    const Box box = Layout().Bounds(UpperLeft());
    const float edge = outline + std::max(std::abs(shadow.x), std::abs(shadow.y));
    return {box.min - Vec2{edge, edge}, box.size + Vec2{edge, edge} * 2};
}

void Text::Draw(Painter& painter) {
    if (text.empty()) return;
    painter.Draw(Layout(), UpperLeft(), tint * (rich ? Color{1, 1, 1, color.a} : color));
}
