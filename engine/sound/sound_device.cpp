#include "engine/sound/sound_device.h"

#include <SDL2/SDL.h>

#include "engine/base/log.h"
#include "engine/sound/mixer.h"

namespace {

constexpr int framesPerCall = 512;  // 12 ms: a tap is heard at once

void Fill(void* mixer, Uint8* bytes, int length) {
    static_cast<Mixer*>(mixer)->Render(reinterpret_cast<float*>(bytes),
                                       length / static_cast<int>(2 * sizeof(float)));
}

}  // namespace

SoundDevice::SoundDevice(Mixer& mixer) : mixer_(mixer) {
    SDL_AudioSpec wanted{};
    wanted.freq = soundRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = framesPerCall;
    wanted.callback = Fill;
    wanted.userdata = &mixer;
    // Opening a device that isn't there makes some drivers pour out a page of complaints.
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && SDL_GetNumAudioDevices(0) == 0)
        Log::Info("no sound: this machine has no loudspeaker");
    else if (device_ = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0); device_ == 0)
        Log::Warning("no sound: {}", SDL_GetError());
    mixer_.SetDevice(IsOpen());
    Suspend(false);
}

SoundDevice::~SoundDevice() {
    if (device_ != 0) SDL_CloseAudioDevice(device_);
    mixer_.SetDevice(false);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void SoundDevice::Suspend(bool suspended) {
    if (device_ != 0) SDL_PauseAudioDevice(device_, suspended ? 1 : 0);
}
