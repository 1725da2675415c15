// The one notification that the game has scheduled for the player, such as that their action points are full again. The
// desktop shows it, but only if the program is still running by then. If the desktop can't, it goes to the log.
#pragma once

#include <string>

class Notification {
  public:
    // Replaces the previous one.
    static void Schedule(const std::string& title, const std::string& text, double seconds);
    static void Cancel();
    static void Poll();  // once a frame
};
