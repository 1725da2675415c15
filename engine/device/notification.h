// The one note that the game has pending for its player, such as that all is ready again. It is shown by the desktop
// while the program runs; where the desktop shows none it goes to the log.
#pragma once

#include <string>

class Notification {
  public:
    // Replaces the one before.
    static void Schedule(const std::string& title, const std::string& text, double seconds);
    static void Cancel();
    static void Poll();  // once a frame
};
