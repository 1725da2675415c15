#include "game/story/adv_control.h"

#include "game/app/scenes/transition_manager.h"

void AdvControl::Play(AdvType type, std::vector<int> mstAdvIds) {
    TransitionManager& scenes = *TransitionManager::Instance();
    if (mstAdvIds.empty() || scenes.IsTransition) return;
    Prepare(type, std::move(mstAdvIds));
    scenes.LoadSceneEffect("Adv");
}

void AdvControl::Prepare(AdvType type, std::vector<int> mstAdvIds) {
    _mstAdvId = mstAdvIds.empty() ? 0 : mstAdvIds.front();
    _advType = type;
    _communicationMstAdvIds = std::move(mstAdvIds);
    _lastSceneName.clear();
}
