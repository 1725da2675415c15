// The way from the detail panel into the battle.
#include "game/quest/detail/quest_detail_manager.h"

void QuestDetailManager::ShowFriendSelect() {}
void QuestDetailManager::RecoverAp(Callback<>) {}
