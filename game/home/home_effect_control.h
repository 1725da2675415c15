// How the home screen comes and goes: its buttons unfold one after another while the sky, the leader and the wheel of
// winds behind them appear.
#pragma once

#include "engine/anim/sprite_animation.h"
#include "engine/ui/canvas_group.h"
#include "game/ui/frame/effect_control.h"

class HomeEffectControl : public EffectControl {
    FIELDS(HomeEffectControl, EffectControl,
        (Ref<Object>, _eventBanner)
        (Ref<Object>, _leftNaviButton)
        (Ref<Object>, _rightNaviButton)
        (Ref<Object>, _eventButton)
        (Ref<Object>, _gachaButton)
        (Ref<Object>, _characterButton)
        (Ref<Object>, _questButton)
        (Ref<Object>, _infoButton)
        (Ref<Object>, _presentButton)
        (Ref<Object>, _missionButton)
        (Ref<Object>, _supportButton)
        (Ref<Image>, _background)
        (Ref<CanvasGroup>, _characterList)
        (Ref<SpriteAnimation>, _homeCircle))

  protected:
    Plan MakePlan() override;
};
