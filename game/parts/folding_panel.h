// A panel that unfolds over a veil, which takes all touches, and folds again before anything that its buttons lead to.
#pragma once

#include "engine/scene/tween.h"
#include "engine/ui/canvas_group.h"

class FoldingPanel : public Component {
    FIELDS(FoldingPanel, Component,
        (Ref<Object>, _panel)
        (Ref<CanvasGroup>, _veil)
        (float, _time, 0.25f)
        (Ease, _easeType, Ease::InOutQuart))
    ACTIONS(FoldingPanel, CloseButtonClick)

    void Awake() override;
    void CloseButtonClick();  // folds it, and destroys it

  protected:
    // Only the first call counts. The panel is hidden then, and lives on for the dialogs and requests that it leads to.
    void Fold(Callback<> then);
    bool IsFolding() const { return isFolding_; }

  private:
    Tween MoveTo(float openness);

    bool isFolding_ = false;
};
