// How a screen comes and goes: its groups of buttons and panels unfold one after another in a random order while its
// pictures fade in, and fold again before the screen changes. A screen's own effect derives from this and is one table:
//
//     EffectControl::Plan MissionEffectControl::MakePlan() {
//         return {.times = brisk,
//                 .first = {_missionBase},
//                 .groups = {{0, {_mainButton, _mainCount}}, {4, {_allButton}}},
//                 .images = {_background, _character},
//                 .pinned = _missionContentParent};
//     }
#pragma once

#include <map>
#include <vector>

#include "engine/scene/callback.h"
#include "engine/scene/routine.h"
#include "engine/scene/tween.h"
#include "engine/ui/image.h"

class EffectControl : public Component {
    FIELDS(EffectControl, Component,
        (int, _actionListKey)  // of the group that moves last, if there is such a group
        (Vec3, _startScale, 1, 0, 1)
        (float, _time, 0.25f)  // seconds in which a group unfolds
        (Ease, _easeType, Ease::InOutQuart))
    ACTIONS(EffectControl, targetClick)

    static constexpr float FADE_NORMAL_TIME = 0.6f;
    static constexpr float FADE_SPRITE_ANIM_TIME = 0.4f;

    // Asks the effect of whatever screen is shown, or comes next, to unfold or fold it. `end` runs once the last group
    // has begun; it and the delay hold for later runs too, until they are replaced or the next screen wakes.
    static void setStart();
    static void setEnd();
    static void setAction(bool isStart, float delay, Callback<> end);

    void targetClick(int key) { _actionListKey = key; }

    void Awake() override;
    void Update() override;

  protected:
    using Group = std::vector<Ref<Object>>;  // what unfolds together
    struct Times {                           // in seconds
        float beforeFade = 0;
        float afterFade = 0.05f;   // from the fade's beginning to the first group
        float longestGap = 0.07f;  // before each group of the random order
        float fade = FADE_NORMAL_TIME;
    };
    static constexpr Times brisk{0.04f, 0.04f, 0.04f, FADE_NORMAL_TIME};  // of the screens with lists
    struct Fade {
        Callback<float> show;
        float seconds = FADE_NORMAL_TIME;
    };
    struct Plan {
        Times times;
        Group first;                  // before the random order
        std::map<int, Group> groups;  // by the keys of targetClick
        std::vector<Ref<Image>> images;
        std::vector<Fade> fades;  // of what is no image, or takes its own time
        Ref<Object> pinned;       // a list's content that stays at its start until the first run has ended
    };

    virtual Plan MakePlan() { return {}; }  // asked once, as the screen wakes

  private:
    Routine setActionStart();
    std::vector<int> setActionShuffle() const;
    void Move(const Group& group) const;

    Plan plan_;
};
