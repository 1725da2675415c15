// How a screen comes and goes: its groups of buttons and panels unfold one after another in a random order while its
// pictures fade in, and fold again before the screen changes. A screen's own effect component derives from this and
// says in Awake what its groups and pictures are.
#pragma once

#include <functional>
#include <vector>

#include "engine/scene/callback.h"
#include "engine/scene/routine.h"
#include "engine/scene/tween.h"
#include "engine/ui/image.h"

class EffectControl : public Component {
    FIELDS(EffectControl, Component,
           (std::vector<Ref<Image>>, _fadeImages))  // besides those that a screen adds

    static constexpr float FADE_NORMAL_TIME = 0.6f;
    static constexpr float FADE_SPRITE_ANIM_TIME = 0.4f;

    // Asks the effect of whatever screen is shown, or comes next, to unfold or fold it. `end` runs once the last group
    // has begun.
    static void setStart();
    static void setEnd();
    static void setAction(bool isStart, float delay, Callback<> end);

    void targetClick(int group) { last_ = group; }  // the group that the player touched moves last

    void Awake() override;
    void Update() override;

  protected:
    // What unfolds together; it begins folded.
    void AddGroup(std::vector<Ref<Object>> objects);
    void AddGroup(std::function<void(bool open)> move) { groups_.push_back(std::move(move)); }
    void AddFade(std::function<void(float alpha)> show, float seconds = FADE_NORMAL_TIME);

  private:
    struct Fade {
        std::function<void(float)> show;
        float seconds;
    };
    Routine Play(bool open, float delay, Callback<> end);
    std::vector<size_t> ShuffledGroups() const;

    std::vector<std::function<void(bool)>> groups_;
    std::vector<Fade> fades_;
    int last_ = 0;
};
