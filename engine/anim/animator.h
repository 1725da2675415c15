// Plays animation clips on the objects below its own. Its default clip begins anew each time it is switched on.
#pragma once

#include "engine/anim/animation_clip.h"
#include "engine/scene/object.h"

class Animator : public Component {
  public:
    // One clip as this player plays it.
    struct State {
        std::shared_ptr<const AnimationClip> clip;
        std::vector<AnimationEvent> events;  // the clip's, and those added here
        float time = 0;
        float speed = 1;
        bool playing = false;

        float Length() const { return clip->length; }
        float NormalizedTime() const { return clip->length > 0 ? time / clip->length : 1; }
        // Fires nothing by itself; at 1 the clip ends with the next frame.
        void SetNormalizedTime(float part) { time = part * clip->length; }
    };

    FIELDS(Animator, Component,
        (std::vector<std::shared_ptr<const AnimationClip>>, clips))  // the first is the default

    void OnEnable() override { Play(); }
    void Animate() override;

    void Play();  // the default clip, from its start
    bool Play(std::string_view clipName);
    void Stop();
    bool IsPlaying() const { return current_ && current_->playing; }

    void AddClip(std::shared_ptr<const AnimationClip> clip);
    State* Current() { return current_; }
    State* Find(std::string_view clipName);
    void AddEvent(State& state, float time, std::string name);

  private:
    std::vector<std::unique_ptr<State>>& States();
    void Begin(State& state);
    void Apply(const AnimationClip& clip, float from, float to);

    std::vector<std::unique_ptr<State>> states_;
    State* current_ = nullptr;
};
