// The speeds that a battle can run at. The device and the room of a battle of several players keep the place in this list.
#pragma once

#include <array>
#include <string_view>

namespace battle {

struct GameSpeed {
    struct SpeedSetting {
        std::string_view path;  // of the button's picture
        float speed;
    };
    static constexpr std::array<SpeedSetting, 3> GameSpeedSettings{{{"Battle/Sprites/1120_btn_speed_01", 1},
                                                                    {"Battle/Sprites/1120_btn_speed_02", 2},
                                                                    {"Battle/Sprites/1120_btn_speed_03", 4}}};
};

}  // namespace battle
