#include "game/parts/folding_panel.h"

#include "engine/ui/input.h"

void FoldingPanel::Awake() {
    _panel->SetScale({1, 0, 1});
    _veil->alpha = 0;
    MoveTo(1);
}

void FoldingPanel::CloseButtonClick() {
    Fold({this, [this] { object().Destroy(); }});
}

void FoldingPanel::Fold(Callback<> then) {
    if (std::exchange(isFolding_, true)) return;
    MoveTo(0).Then({this, [this, then] {
        object().SetActive(false);
        then();
    }});
}

Tween FoldingPanel::MoveTo(float openness) {
    Input::Current().IgnoreRepeats();
    Tween::StopAll(_veil->object());
    Tween::Value(_veil->object(), _veil->alpha, openness, _time, {this, [this](float alpha) {
        _veil->alpha = alpha;
    }}).With(Ease::Linear);
    return Tween::Scale(*_panel, {1, openness, 1}, _time).With(_easeType);
}
