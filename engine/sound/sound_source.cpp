#include "engine/sound/sound_source.h"

#include <algorithm>
#include <cmath>

void SoundSource::SetClip(std::shared_ptr<SoundClip> clip) {
    if (clip == clip_) return;
    Stop();
    clip_ = std::move(clip);
}

void SoundSource::PlayAt(double clock) {
    Stop();
    auto samples = clip_ ? clip_->Samples() : nullptr;
    if (!samples) return;
    playback_ = std::make_shared<Playback>(std::move(samples), std::llround(clock * soundRate));
    playback_->volume = volume_;
    playback_->pitch = pitch_;
    playback_->pan = pan_;
    SetLoop(loop_, overlap_);
    mixer_.Start(playback_);
}

void SoundSource::Stop() {
    if (!playback_) return;
    playback_->fadeOut = std::llround(fadeOut_ * soundRate);
    playback_->stopped = true;
    playback_ = nullptr;
}

void SoundSource::Pause() {
    if (playback_) playback_->paused = true;
}

void SoundSource::UnPause() {
    if (playback_) playback_->paused = false;
}

bool SoundSource::IsPlaying() const { return playback_ && !playback_->Done() && !playback_->paused; }

void SoundSource::SetVolume(float volume) {
    volume_ = std::clamp(volume, 0.0f, 1.0f);
    if (playback_) playback_->volume = volume_;
}

void SoundSource::SetPitch(float pitch) {
    pitch_ = pitch;
    if (playback_) playback_->pitch = pitch_;
}

void SoundSource::SetPan(float pan) {
    pan_ = std::clamp(pan, -1.0f, 1.0f);
    if (playback_) playback_->pan = pan_;
}

void SoundSource::SetLoop(bool loop, double overlap) {
    loop_ = loop;
    overlap_ = overlap;
    if (!playback_) return;
    playback_->overlap = static_cast<uint64_t>(std::llround(overlap * clip_->Samples()->rate));
    playback_->loop = loop;
}
