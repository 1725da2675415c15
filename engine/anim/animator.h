// Plays animation clips on the objects below its own. Its default clip begins anew each time it is switched on.
//
// Each frame it writes the pose, then makes every switch and fires every event that lies between the last frame's time and
// this one's, in order of time. That holds for time that was set forward too, so a skip loses no hit.
//
// A clip ends with the frame that is nearest to its end, so that many in a row last as long at any frame rate.
#pragma once

#include "engine/anim/animation_clip.h"
#include "engine/scene/object.h"

class Animator : public Component {
  public:
    // One clip as this player plays it.
    class State {
      public:
        Shared<AnimationClip> clip;
        std::vector<AnimationEvent> events;  // the clip's and those added here, in order of time
        float time = 0;                      // setting it does nothing by itself: the next frame catches up
        float speed = 1;
        bool playing = false;

        float Length() const { return clip->length; }
        float NormalizedTime() const { return clip->length > 0 ? time / clip->length : 1; }
        void SetNormalizedTime(float part) { time = part * clip->length; }

      private:
        friend class Animator;
        std::vector<Ref<Object>> targets_;  // one for each track
        float reached_ = 0;                 // what lies before this time has happened
        bool switched_ = false;             // the objects are on and off as they should be at that time
    };

    FIELDS(Animator, Component, (std::vector<Shared<AnimationClip>>, clips))  // the first is the default

    void OnEnable() override;
    void Animate() override;

    // From the start. The pose is written at once; switches wait for this frame's animation step, so that what was built
    // along with the player gets its Start and its first Update before it is switched off.
    void Play();  // the default clip
    bool Play(std::string_view clipName);
    void Stop();
    bool IsPlaying() const { return current_ && current_->playing; }

    State* AddClip(Shared<AnimationClip> clip);  // none for none
    State* Current() { return current_; }
    State* Find(std::string_view clipName);
    const std::vector<std::unique_ptr<State>>& States();
    // Belongs to this player, not to the shared clip. One that is there already is not added again.
    void AddEvent(State& state, float time, std::string name);

  private:
    void Begin(State& state);
    Object* Target(State& state, size_t track);
    void Pose(State& state);
    void SwitchAsAt(State& state, float time);
    bool Pass(State& state, float from, float to);

    std::vector<std::unique_ptr<State>> states_;
    State* current_ = nullptr;
    int plays_ = 0;  // tells that a clip was begun or stopped while its events ran
};
