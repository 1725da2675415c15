#include "game/battle/engine/turn/battle_ai.h"

#include "game/battle/engine/battle_information.h"

namespace battle {

void SimpleEnemyAI::Run(BattleInformation& battle) {
    if (battle.m_Lockon.GetLockonEnemy(&Master)) return;
    const FighterList& candidates = battle.m_CurrentTeam->m_SortieCharacters;
    int hates = 0;
    for (const BattleCharacterStatus* fighter : candidates)
        if (fighter) hates += fighter->Hate();

    int draw = battle.m_Random.Range(0, std::max(hates, 1));
    for (BattleCharacterStatus* fighter : candidates) {
        if (!fighter) continue;
        draw -= fighter->Hate();
        if (draw < 1) return battle.m_Lockon.LockonEnemy(&Master, fighter);
    }
    battle.m_Lockon.LockonEnemy(&Master, nullptr);
}

void SimpleEnemyAI::ChangeTarget(BattleCharacterStatus* target) {
    if (target && BattleInformation::Instance)
        BattleInformation::Instance->m_Lockon.LockonEnemy(&Master, target);
}

}  // namespace battle
