// A number in drawn digits. Which of the other signs it has pictures for decides how it is written: with a comma picture
// thousands are parted, without a point it is cut to whole numbers, without a minus its sign is dropped.
#pragma once

#include "game/ui/glyphs/texture_text.h"

class NumberTextureText : public TextureText {
    FIELDS(NumberTextureText, TextureText,
        (std::vector<SpritePtr>, m_NumberSprites)  // 0 to 9
        (SpritePtr, m_CommaSprite)
        (SpritePtr, m_DotSprite)
        (SpritePtr, m_MinusSprite)
        (double, m_Value))

    double Value() const { return m_Value; }
    int IntValue() const;  // cut, not rounded
    void SetValue(double value);
    void SetNumberSprites(std::vector<SpritePtr> sprites);  // not called yet

  protected:
    SpritePtr GetCharSprite(char character) const override;
    std::string GetText() const override;
    void AdjustOffset(int index, char character, Object& glyph) override;
};
