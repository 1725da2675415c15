// How the screen of gifts comes and goes, and the black under which one character takes the place of another.
#pragma once

#include "engine/ui/canvas_group.h"
#include "game/ui/frame/effect_control.h"

class CommunicationEffectControl : public EffectControl {
    FIELDS(CommunicationEffectControl, EffectControl,
        (Ref<Object>, _name)
        (Ref<Object>, _tovCardButton)
        (Ref<Object>, _sceneCardButton)
        (Ref<Object>, _profileButton)
        (Ref<Object>, _presentButton)
        (Ref<Object>, _comScenarioButton)
        (Ref<Object>, _cardScenarioButton)
        (Ref<Object>, _iconMenu)
        (Ref<Image>, _background)
        (Ref<CanvasGroup>, _character)
        (Ref<Image>, _fadeImage))  // over the whole screen, whose touches it takes while it is there

    static constexpr float DEFAULT_FADE_TIME = 0.4f;  // of each half

    // Covers the screen, runs `action` and uncovers it. Asked again, it covers from where it is, for the newer action.
    void fadeStart(Callback<> action);
    void fadeEnd();

  protected:
    Plan MakePlan() override;

  private:
    Tween& FadeTo(float alpha);

    Tween fade_;
};
