// Shows what is below its object only in waves with a boss, or only in those without. The panels of a wave that does not
// fill the first row move up to the edge.
#pragma once

#include "engine/scene/object.h"

namespace battle {

class WaveStatus : public Component {
    FIELDS(WaveStatus, Component,
        (bool, m_BossWaveEnable)
        (float, _panelSpace))  // from one panel to the next; 0: they stay

    void Start() override { Update(); }
    void Update() override;
};

}  // namespace battle
