#include "game/quest/detail/quest_screen.h"

#include "game/quest/detail/quest_detail_manager.h"

QuestScreen::Choice QuestScreen::ChoiceToKeep() const {
    Choice kept = choice;
    if (const auto* panel = _detailViewParent->GetInChildren<QuestDetailManager>())
        kept.quest = panel->Mark();
    return kept;
}
