#pragma once

#include <atomic>
#include <cstdint>
#include <memory>

#include "engine/sound/sound_clip.h"

constexpr int soundRate = 44100;  // of everything that is mixed

// One run of a clip, from its start until it ends or is stopped. A source makes it and turns its knobs, the
// audio callback plays it. They share nothing but the atomics, so that neither ever waits for the other.
class Playback {
  public:
    Playback(std::shared_ptr<const SoundSamples> samples, int64_t startFrame);

    std::atomic<float> volume = 1;
    std::atomic<float> pitch = 1;
    std::atomic<float> pan = 0;
    std::atomic<bool> loop = false;
    std::atomic<uint64_t> overlap = 0;  // the clip's last frames, which a loop's next turn begins over
    std::atomic<bool> paused = false;   // a start that lies ahead waits too
    std::atomic<bool> stopped = false;
    std::atomic<int64_t> fadeOut = 0;  // how many frames a stop takes

    // Where it is in the clip; the clip's length once it has played out.
    double Seconds() const;
    // When it began, or will, on the audio clock; a pause moves it on.
    int64_t StartFrame() const { return startFrame_; }
    // The callback has let go of it.
    bool Done() const { return done_; }

    // For the callback alone: adds the next stereo frames to `out`, or only moves on when there is no `out`.
    // `clock` is the audio clock at the first of them. False once it is over.
    bool Mix(float* out, int frames, int64_t clock);
    void Finish() { done_ = true; }
    Playback* next = nullptr;

  private:
    float GainAfter(int frames);
    void Add(float* out, int frames, uint64_t step, float left, float right);

    std::shared_ptr<const SoundSamples> samples_;
    uint64_t cursor_ = 0;  // in clip frames, with 32 bits of fraction
    uint64_t tail_ = 0;    // from the cursor to where the turn before still plays; 0 in the first
    std::atomic<uint64_t> shownCursor_ = 0;
    std::atomic<int64_t> startFrame_;
    int64_t faded_ = 0;  // frames since the stop
    float left_ = 0;     // the gains reached so far
    float right_ = 0;
    bool begun_ = false;
    std::atomic<bool> done_ = false;
};
