// Another program of the desktop, such as the one that opens links. It runs beside the game, and may outlast it.
#pragma once

#include <functional>
#include <string>
#include <vector>

class DesktopProgram {
  public:
    // `failed` runs at once where there is no such program, and later when it could not do what it was asked.
    static void Run(std::vector<std::string> command, std::function<void()> failed);
    static void Poll();  // once a frame
};
