#include "game/quest/detail/detail_panel.h"

#include "engine/scene/game.h"
#include "game/parts/reward_picture.h"

void DetailPanel::Awake() {
    for (DetailPanel* other : Game::Current().FindAll<DetailPanel>())
        if (other != this) other->object().Destroy();
    _panel->SetScale({1, 0, 1});
    _veil->alpha = 0;
    MoveTo(1);
}

void DetailPanel::Fold(Callback<> then) {
    if (std::exchange(isFolding_, true)) return;
    MoveTo(0).Then({this, [this, then] {
        object().SetActive(false);
        then();
    }});
}

void DetailPanel::ShowReward(Image& image, const RewardInfo& reward, Callback<> shown) {
    const auto kind = RewardType(reward.present_type);
    if (kind >= RewardType::Item && kind <= RewardType::SceneCard)
        RewardPicture::Show(image, reward, std::move(shown));
}

Tween DetailPanel::MoveTo(float openness) {
    Tween::StopAll(_veil->object());
    Tween::Value(_veil->object(), _veil->alpha, openness, _time, {this, [this](float alpha) {
        _veil->alpha = alpha;
    }}).With(Ease::Linear);
    return Tween::Scale(*_panel, {1, openness, 1}, _time).With(_easeType);
}
