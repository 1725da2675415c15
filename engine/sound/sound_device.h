#pragma once

#include <cstdint>
#include <future>
#include <string>

class Mixer;

// The machine's loudspeaker: asks the mixer for sound from a thread of its own. Without one the game goes on in
// silence, and each frame moves the mixer's clock.
class SoundDevice {
  public:
    struct Opened {
        uint32_t device = 0;  // 0: none, for this reason
        std::string error;
    };

    explicit SoundDevice(Mixer& mixer);  // which must outlive it
    ~SoundDevice();
    SoundDevice(const SoundDevice&) = delete;
    SoundDevice& operator=(const SoundDevice&) = delete;

    bool IsOpen() const { return device_ != 0; }
    // To be called once a frame: a sound server may begin late, and one that ends takes the device with it.
    void ReopenIfLost();

  private:
    void Open();
    void Begin(const Opened& opened);
    void LetGo();

    Mixer& mixer_;
    uint32_t device_ = 0;
    std::string driver_;        // by which it was opened
    std::future<Opened> next_;  // what a thread is opening
    uint64_t nextTry_ = 0;      // in milliseconds since the program began
};
