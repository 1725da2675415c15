// Keeps an offset on top of a node's animated place.
#pragma once

#include "engine/scene/object.h"

namespace battle {

// Adds the offset in every frame in which a clip has moved the node, and once when the offset itself changes.
class KeptOffset {
  public:
    void BeforeAnimation(const Object& node) { position_ = node.Position(); }
    void AfterAnimation(Object& node, Vec3 offset) {
        const bool isDue = node.Position() != position_ || offset != applied_;
        if (isDue && offset != Vec3{}) node.SetWorldPosition(node.WorldPosition() + offset);
        position_ = node.Position();
        applied_ = offset;
    }

  private:
    Vec3 position_, applied_;
};

class OffsetNode : public Component {
    FIELDS(OffsetNode, Component, (Vec3, Offset))  // in the world

    void Update() override { kept_.BeforeAnimation(object()); }
    void LateUpdate() override { kept_.AfterAnimation(object(), Offset); }

  private:
    KeptOffset kept_;
};

}  // namespace battle
