// What a battle asks of the game server, for the quest that BattleParameter holds. `failed` runs once the player has
// closed the message of a refusal, or does not want to send it again.
#pragma once

#include "game/battle/setup/battle_parameter.h"

namespace battle {

void RequestContinue(Component* owner, Callback<> granted, Callback<> failed);
void RequestResult(Component* owner, const BattleOutcome& outcome, Callback<ResponseQuestResult&> answered,
                   Callback<> failed);

// What the requests of all kinds of quests say alike.
template <class Api>
Api ResultRequest(const BattleOutcome& outcome) {
    Api request;
    request.result = outcome.result == BattleResult::Win;
    request.mvp_chara_ids = outcome.mvpIds;
    request.existence_chara_ids = outcome.alivePlayers;
    request.existence_boss_region_ids = outcome.aliveParts;
    request.ability_use_count = outcome.abilityUseCount;
    return request;
}

}  // namespace battle
