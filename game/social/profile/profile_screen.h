// What the player's own profile and another's share: the leader's picture, name, level, experience and comment.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/app/frame/screen.h"

class ProfileScreen : public Screen {
    FIELDS(ProfileScreen, Screen,
        (Ref<Image>, _character)
        (Ref<Text>, _userName)
        (Ref<Text>, _level)
        (Ref<Image>, _expGauge)
        (Ref<Text>, _exp)
        (Ref<Text>, _comment))

    void Awake() override;

    // What was gained in a level and what the level spans; at the highest one all of it, twice.
    static std::string ExpText(int level, int exp);

  protected:
    struct Owner {
        std::string nickname, comment;
        int level, exp;
        int mstTovCardId;  // of the leader; without one no picture is shown
    };

    void Enter(const Owner& owner);  // shows the owner, and unfolds the screen
    void ShowLeader(int mstTovCardId);
};
