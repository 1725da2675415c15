#include "game/shop/show/gacha_anime_control.h"

#include "game/app/frame/common_manager.h"

void GachaAnimeControl::SetAnimationData(std::vector<TrnResultData> resultDataArray, bool,
                                         Callback<> animationStart) {
    _resultData = std::move(resultDataArray);
    animationStart();
}

void GachaAnimeControl::PlayAnimation(Callback<> oncomplete, Callback<> onUpdate) {
    onUpdate();
    CommonManager::Instance()->setStart();
    oncomplete();
}
