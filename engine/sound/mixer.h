#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/sound/playback.h"

// Adds up all that plays into one stereo stream. `Render` is called by the sound device's thread, or by a test;
// everything else by the game. Sources start their playbacks here.
class Mixer {
  public:
    // What the game is heard through.
    static Mixer& Shared();

    // The audio clock in seconds: how much has been rendered. Starts can be set to a time on it.
    double Clock() const { return static_cast<double>(clock_) / soundRate; }
    // The first time that every start still comes to at its exact sample: a device may be in the middle of a call.
    double Soon() const { return Clock() + 0.05; }

    // Stereo frames at `soundRate`, from -0.95 to 0.95. Neither allocates nor waits.
    void Render(float* out, int frames);
    // Lets a frame's time go by unheard. Does nothing while a device asks for sound, since that moves the clock.
    void Skip(double seconds);
    void SetDevice(bool listening) { heard_ = listening; }

    void Start(std::shared_ptr<Playback> playback);

  private:
    void Mix(float* out, int frames);
    void Limit(float* out, int frames);

    std::atomic<int64_t> clock_ = 0;
    std::atomic<Playback*> arrivals_ = nullptr;     // newest first
    Playback* playing_ = nullptr;                   // the rendering thread's own, like the next
    float gain_ = 1;                                // of everything
    std::vector<std::shared_ptr<Playback>> owned_;  // the game's own: keeps them until they are done
    bool heard_ = false;
    double skipped_ = 0;  // less than a frame that Skip still owes
};
