#include "engine/sound/mixer.h"

#include <algorithm>
#include <cmath>

namespace {

// Gains move in a straight line over this many frames (6 ms), which is what keeps stops and volume changes
// from clicking.
constexpr int kBlock = 256;

// Many sounds at once are bent towards the loudest there is: cut off, they would crackle.
float Limited(float sample) {
    constexpr float knee = 0.8f, headroom = 1 - knee;
    const float over = std::abs(sample) - knee;
    return over <= 0 ? sample : std::copysign(knee + headroom * over / (headroom + over), sample);
}

}  // namespace

Mixer& Mixer::Shared() {
    static Mixer mixer;
    return mixer;
}

void Mixer::Start(std::shared_ptr<Playback> playback) {
    std::erase_if(owned_, [](const auto& old) { return old->Done(); });
    Playback* arrival = playback.get();
    owned_.push_back(std::move(playback));
    arrival->next = arrivals_;
    while (!arrivals_.compare_exchange_weak(arrival->next, arrival)) {
    }
}

void Mixer::Render(float* out, int frames) {
    std::fill_n(out, 2 * frames, 0.0f);
    Mix(out, frames);
    for (int i = 0; i < 2 * frames; ++i) out[i] = Limited(out[i]);
}

void Mixer::Skip(double seconds) {
    if (heard_) return;
    skipped_ += seconds * kSoundRate;
    const int frames = static_cast<int>(skipped_);
    skipped_ -= frames;
    Mix(nullptr, frames);
}

void Mixer::Mix(float* out, int frames) {
    for (Playback* arrival = arrivals_.exchange(nullptr); arrival;) {
        Playback* after = arrival->next;
        arrival->next = playing_;
        playing_ = arrival;
        arrival = after;
    }
    while (frames > 0) {
        const int count = std::min(frames, kBlock);
        for (Playback** at = &playing_; *at;) {
            Playback* playback = *at;
            if (playback->Mix(out, count, clock_)) {
                at = &playback->next;
                continue;
            }
            *at = playback->next;
            playback->Finish();  // from here on the game may free it
        }
        clock_ += count;
        frames -= count;
        if (out) out += 2 * count;
    }
}
