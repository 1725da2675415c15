// The reactions that the end of a turn waits for. Building an action's scene reserves one for each target; when the
// scene's clip asks for it, the fighter shows it; when it has ended, a fighter who fell shows its retreat too. The parts
// of a boss share a body, so those that fell together leave one after the other.
#pragma once

#include "game/battle/control/battle_facts.h"
#include "game/battle/stage/setup_character_data.h"

namespace battle {

class BattleReactions {
  public:
    FighterList m_RetreatCharacters;  // who fell in the last action

    // The two are the battle's own: how many reactions are not yet settled, and who of the team fell last.
    BattleReactions(const BattleFacts& facts, int& waitCount, BattleCharacterStatus*& lastRetreat)
        : facts_(facts), m_WaitTurnEndCount(waitCount), m_LastRetreatCharacter(lastRetreat) {}

    void Reserve(int animation, int slot);
    bool Take(int animation, int slot,
              BattleCharacter::CharacterAnimeEndHandler& onEnd);            // false: not reserved
    void Watch(BattleCharacter& fighter) { playing_.push_back(&fighter); }  // built for what was taken

    // Settles those that have ended. Retreats are built into `scene`, if there is one.
    void Settle(BattleScene* scene);
    bool IsAnyPlaying() const;
    bool HasLeft(const BattleCharacterStatus& fighter) const;  // in the last action
    FighterList NextToLeave() const;                           // one from each place
    void Leave(BattleCharacterStatus& fallen);
    void Close();  // gives up all that is still reserved

  private:
    BattleCharacterStatus* NextToLeave(BattleCharacterStatus& body) const;  // from its place
    void OnRetreatCharacterAnimeEnd(BattleCharacter& fighter);
    bool RetreatCharacter(BattleCharacter& fighter, BattleScene* scene);  // true when a retreat has begun
    void StopWatching(BattleCharacter& fighter);

    BattleFacts facts_;
    int& m_WaitTurnEndCount;
    BattleCharacterStatus*& m_LastRetreatCharacter;
    std::vector<AnimeAppointment> m_AppointmentList;
    std::vector<Ref<BattleCharacter>> playing_;
    std::vector<Ref<BattleCharacter>> m_RetreatCharacterRequest;
};

}  // namespace battle
