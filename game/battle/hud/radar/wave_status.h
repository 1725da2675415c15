// Shows what is below its object only in waves with a boss, or only in those without.
#pragma once

#include "engine/scene/object.h"

namespace battle {

class WaveStatus : public Component {
    FIELDS(WaveStatus, Component,
        (bool, m_BossWaveEnable))

    void Start() override { Update(); }
    void Update() override;
};

}  // namespace battle
