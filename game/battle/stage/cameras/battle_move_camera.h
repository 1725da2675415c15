// Slides the camera of an attack from the middle of the field, where the waiting camera stood, by one slot. Then it goes.
#pragma once

#include "engine/scene/object.h"

namespace battle {

class BattleMoveCamera : public Component {
    FIELDS(BattleMoveCamera, Component, )

    void Setup(bool isEnemyScene, int charaDir);  // once the scene stands in its place
    void LateUpdate() override;

  private:
    float m_OneFrameOffset = 0;
    float m_AddedOffset = 0;
};

}  // namespace battle
