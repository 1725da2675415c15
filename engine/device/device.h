// What the device around the program does for it, and tells of itself.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/base/outcome.h"

class Device {
  public:
    // Hands a web or mail address to the program that the player uses for it. All other kinds are refused. Where he has no
    // such program, `nobodyTakesIt` runs: the desktop may look for one for a moment.
    static Outcome OpenLink(const std::string& link, std::function<void()> nobodyTakesIt = [] {});
    static void KeepAwake(bool on);  // off: as the player has set it
    static void Vibrate(int milliseconds = 400);

    static std::string System();  // "Linux 6.1.0"
    static std::string Model();
    static int MemoryInMegabytes();  // of the whole device
    static uint64_t HeapBytesInUse();
};
