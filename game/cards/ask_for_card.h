// A card that was handed over only says which one is meant: the back button may reopen its screen long after, and a reply
// may have been lost since. So the screen asks what the card is now. When it is gone, or the server can't say, the player is
// told and taken back.
#pragma once

#include <functional>

#include "engine/scene/component.h"
#include "game/api/endpoints/cards.h"
#include "game/data/card/card.h"

// `then` gets the card, and all the player's cards beside it, while `screen` lives.
void AskForCard(Component* screen, const Card& meant, std::function<void(Card, ResponseCardList&)> then);
