// Announces the next wave on the radar, as its number out of all. Its film has two parts for them, "tex00" and "tex01",
// and a cell for each number in the map "tex_no".
#pragma once

#include "engine/scene/object.h"

namespace battle {

class WaveNoControl : public Component {
    FIELDS(WaveNoControl, Component, )

    int m_Wave = 0;  // the last that was announced

    void PlayAnimation();
};

}  // namespace battle
