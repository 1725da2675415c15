#include "game/quest/unopened/preparation_control.h"

#include "game/app/scenes/transition_manager.h"

void PreparationControl::OfferWays(bool offer) {
    _friendButton->SetActive(!offer);
    _storyButton->SetActive(offer);
    _battleButton->SetActive(offer);
}

void PreparationControl::Leave(std::string scene) {
    TransitionManager::Instance()->LoadSceneEffect(std::move(scene));
}
