#include "game/battle/engine/headless_battle.h"

namespace battle {

std::optional<BattleOutcome> HeadlessBattle::Run(BattleRandom random) {
    if (!Start(std::move(random))) return {};
    while (!IsEnded() && m_Information->m_TurnCount < player_.turnsMax) RunState();
    return outcome_;
}

void HeadlessBattle::PlayAction(UpdateSequenceFunction next) {
    ApplyPendingHits();
    UpdateSequence = next;
}

void HeadlessBattle::ShowContinueDialog() {
    continued_++;
    OnSuccessQuestContinueApi();
}

}  // namespace battle
