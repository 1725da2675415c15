#include "game/quest/unopened/preparation_control.h"

void PreparationControl::OfferWays(bool offer) {
    _friendButton->SetActive(!offer);
    _storyButton->SetActive(offer);
    _battleButton->SetActive(offer);
}
