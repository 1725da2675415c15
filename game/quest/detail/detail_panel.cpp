#include "game/quest/detail/detail_panel.h"

#include "engine/scene/game.h"
#include "game/parts/rewards/reward_picture.h"

void DetailPanel::Awake() {
    for (DetailPanel* other : Game::Current().FindAll<DetailPanel>())
        if (other != this) other->object().Destroy();
    FoldingPanel::Awake();
}

void DetailPanel::ShowReward(Image& image, const RewardInfo& reward, Callback<> shown) {
    const auto kind = RewardType(reward.present_type);
    if (kind >= RewardType::Item && kind <= RewardType::SceneCard)
        RewardPicture::Show(image, reward, std::move(shown));
}
