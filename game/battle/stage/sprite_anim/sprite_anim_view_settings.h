// The views of the HUD on which sprite animations are shown, one below each child, and which of them suits a depth.
#pragma once

#include "engine/anim/draw_view.h"

namespace battle {

class SpriteAnimViewSettings : public Component {
    FIELDS(SpriteAnimViewSettings, Component, )

    std::vector<Ref<DrawView>> m_ViewList;  // by the depths of their cameras, back to front

    DrawView* GetViewFromDepth(int depth) const;  // not called yet
    // The first at or in front of the depth, or else the first at or behind it. Failing that, the frontmost.
    DrawView* GetViewFromDepthNear(int depth, bool nearFront) const;

    void Awake() override;
};

}  // namespace battle
