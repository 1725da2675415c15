// The way from the detail panel through a skip.
#include "game/quest/detail/quest_detail_manager.h"

void QuestDetailManager::questSkip() {}
