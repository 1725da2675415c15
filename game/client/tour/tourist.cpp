#include "game/client/tour/tourist.h"

#include <fmt/format.h>

void Tourist::See(std::string_view path, std::string_view name) {
    WaitFor(path);
    Pass(1);
    TakePicture(name);
}

void Tourist::TakePicture(std::string_view name) {
    const std::string file = fmt::format("{:03}-{}.png", ++count_, name);
    stage.SavePng((pictures_ / file).string());
    fmt::print("{} ({})\n", file, stage.game.SceneName());
    std::fflush(stdout);
}
