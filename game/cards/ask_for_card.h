// A card that was handed over only says which one is meant: the back button may reopen its screen long after, and a reply
// may have been lost since. So the screen asks what the card is now. When it is gone, the player is told and taken back.
#pragma once

#include <functional>

#include "game/api/endpoints/cards.h"
#include "game/app/frame/screen.h"
#include "game/data/card/card.h"

// For `Refresh`. `then` gets the card, and all the player's cards beside it, which are kept for the card list.
void AskForCard(Screen& screen, const Card& meant, std::function<void(Card, ResponseCardList&)> then);
