// One line for a beaten team: what would help it most.
#pragma once

#include "game/api/endpoints/quests.h"

std::string AdviceAfterDefeat(const QuestStartData& quest);
