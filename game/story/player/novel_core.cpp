#include "game/story/player/novel_core.h"

#include <fmt/format.h>

void NovelCore::Start() {
    if (m_BackgroundLayer) m_BackgroundLayer->SetSiblingIndex(0);
    for (int i = 0; i < m_ForwardLayerCount; ++i) AddForwardLayer();
}

Object* NovelCore::AddForwardLayer() {
    const int number = static_cast<int>(m_ForwardLayers.size());
    Object* layer = Object::Create(fmt::format("ForwardLayer{:02}", number), m_LayerRoot.Get());
    layer->SetRect({.anchorMin = {0, 0}, .anchorMax = {1, 1}, .sizeDelta = {0, 0}});
    layer->SetSiblingIndex(m_BackgroundLayer ? number + 1 : number);
    m_ForwardLayers.emplace_back(layer);
    return layer;
}
