#pragma once

#include <memory>

#include "engine/sound/mixer.h"
#include "engine/sound/sound_clip.h"

// Plays one clip at a time through a mixer, which must outlive it. What is set holds for the run that plays and
// for those that follow.
class SoundSource {
  public:
    explicit SoundSource(Mixer& mixer = Mixer::Shared()) : mixer_(mixer) {}
    ~SoundSource() { Stop(); }
    SoundSource(const SoundSource&) = delete;
    SoundSource& operator=(const SoundSource&) = delete;

    // A new clip ends what plays.
    void SetClip(std::shared_ptr<SoundClip> clip);
    const std::shared_ptr<SoundClip>& Clip() const { return clip_; }

    // From the beginning. Does nothing unless the clip is loaded.
    void Play() { PlayAt(0); }
    // The same at a time of the mixer's clock, exact to the sample; at once if that has passed.
    void PlayAt(double clock);
    void Stop();  // and so does a new clip, a new start, or the end of the source
    void Pause();
    void UnPause();

    // Started, waiting for its time included, and neither paused nor over.
    bool IsPlaying() const;

    // Seconds into the clip: its length once it has played out, 0 after a stop.
    double Time() const { return playback_ ? playback_->Seconds() : 0; }
    // When it began, or will, on the mixer's clock. Pauses move it on.
    double StartTime() const {
        return playback_ ? static_cast<double>(playback_->StartFrame()) / soundRate : 0;
    }

    void SetVolume(float volume);           // 0 to 1
    float Pitch() const { return pitch_; }  // a factor on the speed
    void SetPitch(float pitch);
    void SetPan(float pan);  // -1 left, 1 right
    bool Loop() const { return loop_; }
    // Each turn of a loop begins over the last `overlap` seconds of the one before: half a clip at most.
    void SetLoop(bool loop, double overlap = 0);
    void SetFadeOut(double seconds) { fadeOut_ = seconds; }  // of every stop

  private:
    Mixer& mixer_;
    std::shared_ptr<SoundClip> clip_;
    std::shared_ptr<Playback> playback_;  // the latest run
    float volume_ = 1;
    float pitch_ = 1;
    float pan_ = 0;
    bool loop_ = false;
    double overlap_ = 0, fadeOut_ = 0;
};
