#include "game/client/tour/tourist.h"

#include <fmt/format.h>

void Tourist::See(std::string_view path, std::string_view name) {
    WaitFor(path);
    Pass(1);
    TakePicture(name);
}

void Tourist::TakePicture(std::string_view name) {
    stage.SavePng((pictures_ / fmt::format("{:03}-{}.png", ++count_, name)).string());
    fmt::print("{} ({})\n", name, stage.game.SceneName());
    std::fflush(stdout);
}
