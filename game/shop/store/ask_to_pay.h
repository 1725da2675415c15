// The shop's questions: whether the player is sure, below a picture of what it is about.
#pragma once

#include "engine/draw/sprite.h"
#include "engine/scene/callback.h"

void AskToPay(std::string title, std::string question, SpritePtr picture, Callback<> accept);
