// A large button that gives way under the finger: light fills it while it is held, and a spark flies off when it is let go.
// Whoever is bound to it makes the sound. Its template is "Common/Prefabs/ShineButton".
#pragma once

#include "engine/anim/sprite_animation.h"
#include "engine/ui/widgets/button.h"

class HomeButtonAnimation : public Button {
    FIELDS(HomeButtonAnimation, Button,
        (Ref<SpriteAnimation>, _touchSpriteAnimRoot)
        (Ref<Image>, _mask)
        (int, _startCount)   // frames from the start of the touch animation at which letting go begins
        (int, _endCount)     // frames from its end at which pressing ends
        (bool, _isScaleUp))  // grows instead

    static constexpr double _allowTime = 1;  // seconds from one press to the next

    void Awake() override;
    void Update() override;
    void OnPressed(const Pointer& pointer) override;
    void OnLeft(const Pointer& pointer) override;
    void OnReleased(const Pointer& pointer) override;
    void OnClicked(const Pointer& pointer) override;

    void setFadeInOutState(float light);

  private:
    void LetGo(int startFrame);
    void Rest();

    std::vector<SpritePtr> _materialList;  // how much light: the last is the most
    Tween light_;
    bool _isPointerDown = false, _isEndAnimation = false;
    double lockedUntil_ = 0;  // real time: the device's clock may be set
    float _time = 0;          // seconds held
};
