// Ways through a model's tree of nodes.
#pragma once

#include <optional>

#include "engine/scene/object.h"

namespace battle {

struct NodePath {
    // From below `root`, or from the top without one; `appendRoot` puts the root's name, or a bare "/", in front.
    // Nothing for a node that is not below the root.
    static std::optional<std::string> GetPath(const Object* node, bool appendRoot,
                                              const Object* root = nullptr);

    static bool IsSame(std::string_view a, std::string_view b);  // whatever the letter case
    static bool StartsWith(std::string_view name, std::string_view start) {
        return IsSame(name.substr(0, start.size()), start);
    }
};

// Parents come before their children; the destroyed are passed over.
struct TraverseNode {
    // Goes below a node only when `visit` answers true.
    static void Traverse(Object& node, auto&& visit) {
        if (node.IsDestroyed() || !visit(node)) return;
        for (Object* child : node.Children()) Traverse(*child, visit);
    }
    static void TraverseAll(Object& root, auto&& visit) {
        Traverse(root, [&](Object& node) { return visit(node), true; });
    }
    static Object* First(Object& root, auto&& test) {
        Object* found = nullptr;
        Traverse(root, [&](Object& node) {
            if (!found && test(node)) found = &node;
            return !found;
        });
        return found;
    }
};

}  // namespace battle
