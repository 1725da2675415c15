#include "game/ui/glyphs/texture_text.h"

#include "engine/ui/image.h"

void TextureText::Awake() {
    OnChangeText();
    OnChangeAlignment();
}

void TextureText::Update() {
    for (const Ref<Object>& glyph : m_DisplayObjects)
        if (glyph) glyph->SetActive(true);
}

void TextureText::SetAlignment(Alignment alignment) {
    if (alignment == m_Alignment) return;
    m_Alignment = alignment;
    OnChangeAlignment();
}

void TextureText::OnChangeText() {
    for (const Ref<Object>& glyph : m_DisplayObjects)
        if (glyph) glyph->Destroy();
    m_DisplayObjects.clear();
    m_DisplayText.clear();
    m_MaxSize = {};
    for (const char character : GetText()) {
        const SpritePtr sprite = GetCharSprite(character);
        if (!sprite) continue;
        Object* glyph = Object::Create("num", &Root());
        glyph->SetActive(false);
        glyph->layer = Root().layer;
        Image* image = glyph->Add<Image>();
        image->sprite = sprite;
        image->takesTouch = false;
        image->SetNativeSize();
        m_DisplayText += character;
        m_DisplayObjects.push_back(glyph);
        m_MaxSize = {std::max(m_MaxSize.x, glyph->Size().x), std::max(m_MaxSize.y, glyph->Size().y)};
    }
}

void TextureText::OnChangeAlignment() {
    Vec2 row{0, m_MaxSize.y};
    for (const Ref<Object>& glyph : m_DisplayObjects)
        if (glyph) row.x += glyph->Size().x * m_CharWidth;

    const Vec2 root = Root().Size();
    const int across = static_cast<int>(m_Alignment) >> 4, down = static_cast<int>(m_Alignment) & 15;
    const float lefts[] = {-root.x / 2, -row.x / 2, root.x / 2 - row.x};
    const float bottoms[] = {root.y / 2 - row.y, -row.y / 2, -root.y / 2};
    float x = across < 3 ? lefts[across] : 0;
    const float y = down < 3 ? bottoms[down] : 0;
    for (size_t i = 0; i < m_DisplayObjects.size(); i++) {
        if (!m_DisplayObjects[i]) continue;
        Object& glyph = *m_DisplayObjects[i];
        const float advance = glyph.Size().x * m_CharWidth;
        glyph.SetPosition({x + advance / 2, y + glyph.Size().y / 2, 0});
        x += advance;
        AdjustOffset(static_cast<int>(i), m_DisplayText[i], glyph);
        glyph.SetActive(true);
    }
}
