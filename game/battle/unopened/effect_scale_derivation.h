// Takes over the scale of another node, for an effect that does not hang below it.
#pragma once

#include "engine/scene/object.h"

namespace battle {

class EffectScaleDerivation : public Component {
    FIELDS(EffectScaleDerivation, Component,
        (Ref<Object>, m_ParentNode)
        (bool, m_IsParentParent, true))  // that node's parent is meant

    void Start() override { Update(); }
    void Update() override {
        if (!m_ParentNode) return;
        if (const Object* model = m_IsParentParent ? m_ParentNode->Parent() : m_ParentNode.Get())
            object().SetScale(model->Scale());
    }
};

}  // namespace battle
