#pragma once

#include <cstdint>

class Mixer;

// The machine's loudspeaker: asks the mixer for sound from a thread of its own. Without one the game goes on in
// silence, and each frame moves the mixer's clock.
class SoundDevice {
  public:
    explicit SoundDevice(Mixer& mixer);  // which must outlive it
    ~SoundDevice();
    SoundDevice(const SoundDevice&) = delete;
    SoundDevice& operator=(const SoundDevice&) = delete;

    bool IsOpen() const { return device_ != 0; }
    // Silence while the app is in the background; the clock stands still too.
    void Suspend(bool suspended);

  private:
    Mixer& mixer_;
    uint32_t device_ = 0;
};
