#include "game/multi/result/multi_member_status_view_manager.h"

void MultiMemberStatusViewManager::SetData(std::string levelText, std::string nameText,
                                           std::string_view deckData) {
    _levelText->text = std::move(levelText);
    _nameText->text = std::move(nameText);
    _teamManager->setTeamMultiResult(deckData);
    _teamManager->Deal();
}
