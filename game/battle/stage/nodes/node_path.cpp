#include "game/battle/stage/nodes/node_path.h"

namespace battle {

std::optional<std::string> NodePath::GetPath(const Object* node, bool appendRoot, const Object* root) {
    if (!node) return appendRoot ? "/" : "";
    std::string path = node->name;
    const Object* above = node->Parent();
    for (; above && above != root; above = above->Parent()) path = above->name + "/" + path;
    if (above != root) return std::nullopt;
    return appendRoot ? (root ? root->name : "") + "/" + path : path;
}

bool NodePath::IsSame(std::string_view a, std::string_view b) {
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c; };
    return std::ranges::equal(a, b, {}, lower, lower);
}

}  // namespace battle
