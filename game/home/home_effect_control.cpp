#include "game/home/home_effect_control.h"

void HomeEffectControl::Awake() {
    EffectControl::Awake();
    AddGroup({_eventBanner, _leftNaviButton, _rightNaviButton});
    for (const Ref<Object>& button : {_eventButton, _gachaButton, _characterButton, _questButton, _infoButton,
                                      _presentButton, _missionButton, _supportButton})
        AddGroup({button});
    AddFade([this](float alpha) { _characterList->alpha = alpha; });
    AddFade([this](float alpha) { _homeCircle->color.a = alpha; }, FADE_SPRITE_ANIM_TIME);
}
