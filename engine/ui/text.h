// Shows a text in its object's rectangle. What it says and how are plain fields: it is set anew only when they or the
// rectangle have changed, and its preferred size is right at once.
#pragma once

#include <optional>

#include "engine/draw/text/text_layout.h"
#include "engine/ui/graphic.h"

class Text : public Graphic {
    FIELDS(Text, Graphic,
        (std::string, text)
        (float, size, 24)
        (bool, bold)
        (bool, rich)          // obeys <color=#RRGGBB>, <size=30>, <b>; leave it off for what players write
        (bool, wrap, true)
        (TextAlign, align, TextAlign::Left)
        (TextOverflow, overflow)
        (float, lineSpacing, 1)
        (float, outline)
        (Color, outlineColor, 0, 0, 0, 1)
        (Vec2, shadow)
        (Color, shadowColor, 0, 0, 0, 0.5f))

    Text() { takesTouch = false; }

    float PreferredWidth();   // without any wrapping
    float PreferredHeight();  // in the present width
    Vec2 PreferredSize() override { return {PreferredWidth(), PreferredHeight()}; }

    const TextLayout& Layout();  // as it is shown
    void Draw(Painter& painter) override;
    Box DrawnBox() override;

  private:
    struct Set {
        std::string text;
        TextStyle style;
        Vec2 space;
        std::optional<TextLayout> layout;
    };
    const TextLayout& SetIn(Vec2 space, Set& set);
    TextStyle Style() const;
    Vec2 UpperLeft() const;

    Set shown_, unwrapped_, unlimited_;
};
