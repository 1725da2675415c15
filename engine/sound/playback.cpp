#include "engine/sound/playback.h"

#include <algorithm>

namespace {

constexpr double kOneFrame = 4294967296.0;  // of the cursor

}  // namespace

Playback::Playback(std::shared_ptr<const SoundSamples> samples, int64_t startFrame)
    : samples_(std::move(samples)), startFrame_(startFrame) {}

double Playback::Seconds() const { return static_cast<double>(shownCursor_) / kOneFrame / samples_->rate; }

bool Playback::Mix(float* out, int frames, int64_t clock) {
    const bool silent = paused || stopped;
    if (silent && left_ == 0 && right_ == 0) {
        startFrame_ += frames;
        return !stopped;
    }
    if (startFrame_ >= clock + frames) return true;
    if (startFrame_ > clock) {
        const int wait = static_cast<int>(startFrame_ - clock);
        if (out) out += 2 * wait;
        frames -= wait;
    }

    const float gain = silent ? 0 : volume.load();
    const float left = gain * std::min(1.0f, 1 - pan);
    const float right = gain * std::min(1.0f, 1 + pan);
    if (!begun_) left_ = left, right_ = right;
    begun_ = true;

    const double speed =
        std::clamp(pitch.load(), 0.01f, 16.0f) * static_cast<double>(samples_->rate) / kSoundRate;
    const auto step = static_cast<uint64_t>(speed * kOneFrame);
    const uint64_t end = samples_->length << 32;
    const uint64_t heldCursor = cursor_;
    while (frames > 0 && cursor_ < end) {
        const uint64_t untilEnd = (end - cursor_ + step - 1) / step;
        const int count = static_cast<int>(std::min<uint64_t>(untilEnd, static_cast<uint64_t>(frames)));
        if (out) {
            Add(out, count, step, left, right);
            out += 2 * count;
        }
        cursor_ += step * static_cast<uint64_t>(count);
        frames -= count;
        if (loop && cursor_ >= end) cursor_ -= end;
    }
    left_ = left;
    right_ = right;
    // A pause fades out in these frames but hears them again afterwards: sounds paused together stay together.
    if (silent) cursor_ = heldCursor;
    shownCursor_ = std::min(cursor_, end);
    return !stopped && cursor_ < end;
}

void Playback::Add(float* out, int frames, uint64_t step, float left, float right) {
    const int16_t* samples = samples_->frames.data();
    const bool stereo = samples_->channels == 2;
    const float leftStep = (left - left_) / static_cast<float>(frames);
    const float rightStep = (right - right_) / static_cast<float>(frames);
    uint64_t cursor = cursor_;
    for (int i = 0; i < frames; ++i, cursor += step) {
        const int16_t* at = samples + (cursor >> 32) * (stereo ? 2 : 1);
        const float blend = static_cast<float>(cursor & 0xffffffff) / static_cast<float>(kOneFrame);
        left_ += leftStep;
        right_ += rightStep;
        const auto sample = [&](int from, int to) {
            return (static_cast<float>(at[from]) + static_cast<float>(at[to] - at[from]) * blend) / 32768;
        };
        out[2 * i] += left_ * (stereo ? sample(0, 2) : sample(0, 1));
        out[2 * i + 1] += right_ * (stereo ? sample(1, 3) : sample(0, 1));
    }
}
