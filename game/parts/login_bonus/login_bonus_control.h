// The calendar of login bonuses, over everything else. After a login that brought one it is a show, which ends in white
// and hands over to the screen below; elsewhere it can be looked at, and a touch puts it away.
#pragma once

#include "engine/scene/callback.h"
#include "game/parts/login_bonus/login_animation_control.h"

class LoginBonusControl : public Component {
    FIELDS(LoginBonusControl, Component,
        (Ref<Object>, _loginBonusPanel))
    ACTIONS(LoginBonusControl, touchScreen, OkButtonClick)

    static constexpr const char* Template = "Home/Prefabs/LoginBonus";

    // On an active object. `onComplete` runs once the show is over, and never for a mere look.
    void SetInit(Callback<> onComplete, bool isAnime);
    void touchScreen();
    void OkButtonClick();

  private:
    void TransitionComplete();
    void EndAction();

    Ref<LoginAnimationControl> _animationControl;
    Callback<> _onComplete;
    bool _isAnime = false;
    bool _isStartFade = false;
};
