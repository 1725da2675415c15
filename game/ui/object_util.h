// How screens make objects from templates.
#pragma once

#include "engine/scene/template.h"

struct ObjectUtil {
    // A copy of the template below `parent`, on its layer, at a place of its own; a root of the scene without a parent.
    // None when the template gives nothing.
    static Object* AddChild(Object* parent, const Prefab& prefab, Vec3 position = {},
                            const Quat& rotation = {}, Vec3 scale = {1, 1, 1}) {
        Object* child = prefab.Create(parent);
        if (!child) return nullptr;
        if (parent) child->layer = parent->layer;
        child->SetPosition(position);
        child->SetRotation(rotation);
        child->SetScale(scale);
        return child;
    }

    template <class T>
    static T* GetOrAddComponent(Object& object) {  // not called yet
        return object.GetOrAdd<T>();
    }
};
