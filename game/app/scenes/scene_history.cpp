#include "game/app/scenes/scene_history.h"

#include "game/app/frame/scene_info.h"

void SceneHistory::Note(const std::string& from, std::string_view to) {
    if (const SceneInfo* info = SceneInfo::Find(from); info && !info->leadsBack) return;
    if (scenes_.empty() || (from != to && scenes_.back() != to && scenes_.back() != from))
        scenes_.push_back(from);
    if (to == "Home") scenes_.clear();
}

std::string SceneHistory::Back(std::string_view shown) {
    while (!scenes_.empty()) {
        std::string scene = std::move(scenes_.back());
        scenes_.pop_back();
        if (scene != shown) return scene;
    }
    return "";
}
