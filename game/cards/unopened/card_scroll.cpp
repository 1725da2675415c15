#include "game/cards/unopened/card_scroll.h"

void CardScroll::Awake() {
    ListScroll::Awake();
    setPageNowCount();
    _cardMaxCount->text = std::to_string(_maxCardNum);
}

void CardScroll::Advance() {
    constexpr float speedUp = 5;
    _scrollLimit += speedUp;
    if (!StepTowardsTarget(_scrollLimit)) return;
    _scrollLimit = 0;
    setPageNowCount();
    StopMovement();
}
