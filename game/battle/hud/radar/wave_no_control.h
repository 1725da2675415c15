// Announces the next wave on the radar: its number, and how many there are. The animation's parts "tex00" and "tex01"
// show them, with pictures from the cell map "tex_no".
#pragma once

#include "engine/scene/object.h"

namespace battle {

class WaveNoControl : public Component {
    FIELDS(WaveNoControl, Component, )

    void PlayAnimation();
};

}  // namespace battle
