// Asks the player to confirm a payment. A picture above the question shows what it is about.
#pragma once

#include "engine/draw/sprite.h"
#include "engine/scene/callback.h"

void AskToPay(std::string title, std::string question, SpritePtr picture, Callback<> accept);
