#include "game/parts/login_bonus/login_bonus_control.h"

#include "engine/ui/input.h"
#include "game/app/frame/common_manager.h"
#include "game/app/scenes/transition_fade.h"
#include "game/audio/simple_audio_manager.h"
#include "game/ui/touch/touch_animation_manager.h"

void LoginBonusControl::SetInit(Callback<> onComplete, bool isAnime) {
    _onComplete = std::move(onComplete);
    _isAnime = isAnime;
    _animationControl = object().GetInChildren<LoginAnimationControl>();
    if (!isAnime) {
        Input::Current().IgnoreRepeats();
        return _animationControl->ShowNextBonus();
    }
    SimpleAudioManager::Instance()->PlaySE(SoundName::Open);
    _animationControl->StartAnimation();
}

void LoginBonusControl::touchScreen() {
    _animationControl->OnClick([this] { OkButtonClick(); });
}

void LoginBonusControl::OkButtonClick() {
    if (!_isAnime) {
        Input::Current().IgnoreRepeats();
        object().SetActive(false);
        CommonManager::Instance()->checkScene();
        TouchAnimationManager::Instance()->setIsView(true);
        return;
    }
    if (std::exchange(_isStartFade, true)) return;
    object().GetOrAdd<TransitionFade>()->StartEffect({this, [this] { TransitionComplete(); }});
}

// The screen is now white.
void LoginBonusControl::TransitionComplete() {
    _loginBonusPanel->SetActive(false);
    CommonManager::Instance()->checkScene();
    TouchAnimationManager::Instance()->setIsView(true);
    object().Get<TransitionFade>()->EndEffect({this, [this] { EndAction(); }});
}

void LoginBonusControl::EndAction() {
    _onComplete();
    object().Destroy();
}
