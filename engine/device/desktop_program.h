// Starts another desktop program, such as the one that opens links. It runs beside the game and may outlive it.
#pragma once

#include <functional>
#include <string>
#include <vector>

class DesktopProgram {
  public:
    // `failed` runs at once if there is no such program, or later if it ends with an error within half a minute.
    static void Run(std::vector<std::string> command, std::function<void()> failed);
    static void Poll();  // once a frame
};
