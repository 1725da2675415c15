// What the panels that tell of a quest share: they unfold over a veil that takes all touches, and fold again before
// anything that their buttons lead to. There is one at a time.
#pragma once

#include "engine/scene/tween.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "game/data/user/items.h"

class DetailPanel : public Component {
    FIELDS(DetailPanel, Component,
        (Ref<Object>, _panel)
        (Ref<CanvasGroup>, _veil)
        (float, _time, 0.25f)
        (Ease, _easeType, Ease::InOutQuart))

    void Awake() override;

  protected:
    // Only the first call counts. The panel is hidden then, and lives on for the dialogs and requests that it leads to,
    // until the next panel opens or the scene ends.
    void Fold(Callback<> then);
    bool IsFolding() const { return isFolding_; }
    static void ShowReward(Image& image, const RewardInfo& reward,
                           Callback<> shown = {});  // of a known kind only

  private:
    Tween MoveTo(float openness);

    bool isFolding_ = false;
};
