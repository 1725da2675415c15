#include "game/battle/stage/sprite_anim/sprite_anim_view_settings.h"

#include "engine/base/log.h"
#include "engine/scene/object.h"

namespace battle {

namespace {

float DepthOf(const Ref<DrawView>& view) { return view && view->camera ? view->camera->depth : 0; }

}  // namespace

void SpriteAnimViewSettings::Awake() {
    for (const Object* child : object().Children())
        if (auto* view = child->GetInChildren<DrawView>())
            m_ViewList.insert(std::ranges::upper_bound(m_ViewList, DepthOf(view), {}, DepthOf), view);
}

DrawView* SpriteAnimViewSettings::GetViewFromDepth(int depth) const {
    const auto found = std::ranges::find(m_ViewList, static_cast<float>(depth), DepthOf);
    return found == m_ViewList.end() ? nullptr : found->Get();
}

DrawView* SpriteAnimViewSettings::GetViewFromDepthNear(int depth, bool nearFront) const {
    Log::Info("nearFront ?? {} ;; depath = {}", nearFront, depth);
    const float asked = static_cast<float>(depth);
    for (const Ref<DrawView>& view : m_ViewList)
        if (nearFront ? DepthOf(view) >= asked : DepthOf(view) <= asked) return view.Get();
    return m_ViewList.empty() ? nullptr : m_ViewList.back().Get();
}

}  // namespace battle
