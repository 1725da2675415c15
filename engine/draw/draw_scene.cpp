#include "engine/draw/draw_scene.h"

#include <algorithm>
#include <map>

#include "engine/draw/blur.h"
#include "engine/draw/camera.h"
#include "engine/draw/drawable.h"
#include "engine/draw/light.h"  // which templates may name, and nothing else here does
#include "engine/draw/painter.h"
#include "engine/draw/tint.h"
#include "engine/scene/game.h"

namespace {

void Collect(const Object& object, bool isOnCanvas, std::vector<Drawable*>& found) {
    if (!object.IsActive()) return;
    bool isCanvas = false;
    for (Component* component : object.Components()) {
        if (!component->GetType().Is(Drawable::Type()) || !component->IsOn()) continue;
        auto* drawable = static_cast<Drawable*>(component);
        const bool drawsSubtree = drawable->DrawsSubtree();
        if (!isOnCanvas || drawsSubtree) found.push_back(drawable);
        isCanvas |= drawsSubtree;
    }
    for (const Object* child : object.Children()) Collect(*child, isOnCanvas || isCanvas, found);
}

void DrawCamera(const Camera& camera, const std::vector<Drawable*>& drawables, Painter& painter) {
    struct Entry {
        int order;
        float nearness;  // rounded, so that things side by side stay in the order of the tree
        size_t treePlace;
        Drawable* drawable;
        auto operator<=>(const Entry&) const = default;
    };
    const Vec3 forward = camera.object().WorldRotation() * Vec3{0, 0, 1};
    std::vector<Entry> entries;
    for (Drawable* drawable : drawables) {
        if (!drawable->IsSeenBy(camera)) continue;
        const float nearness = -std::round(Dot(forward, drawable->object().WorldPosition()) * 1000);
        entries.push_back({drawable->sortingOrder, nearness, entries.size(), drawable});
    }
    std::ranges::sort(entries);

    if (camera.clear == Camera::Clear::Color) painter.Clear(camera.PixelViewport(), camera.background);
    painter.Begin(camera.GetView());
    for (const Entry& entry : entries) {
        painter.matrix = entry.drawable->object().World();
        painter.color = {};
        painter.blend = Blend::Normal;
        painter.subject = &entry.drawable->object();
        entry.drawable->Draw(painter);
    }
    painter.End();
}

}  // namespace

void DrawScene(const Game& game, Painter& painter) {
    std::vector<Drawable*> drawables;
    for (const Object* root : game.Roots()) Collect(*root, false, drawables);
    std::multimap<float, const Camera*> cameras;  // by depth
    for (const Camera* camera : game.FindAll<Camera>(false))
        if (camera->IsOn()) cameras.emplace(camera->depth, camera);

    painter.Clear({{}, Camera::screen}, {0, 0, 0, 1});
    for (const auto& [depth, camera] : cameras) DrawCamera(*camera, drawables, painter);
}
