// The black under which one character takes the place of another.
#pragma once

#include "engine/scene/tween.h"
#include "engine/ui/image.h"

class CommunicationEffectControl : public Component {
    FIELDS(CommunicationEffectControl, Component,
        (Ref<Image>, _fadeImage))  // over the whole screen, whose touches it takes while it is there

    static constexpr float DEFAULT_FADE_TIME = 0.4f;  // of each half

    // Covers the screen, runs `action` and uncovers it. Asked again, it covers from where it is, for the newer action.
    void fadeStart(Callback<> action);
    void fadeEnd();

  private:
    Tween& FadeTo(float alpha);

    Tween fade_;
};
