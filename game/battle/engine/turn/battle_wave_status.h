// The fighters of one side: all of them, the few that stand on the field, and those who wait to take their
// places. The team has one such roster for the whole battle, the enemies have one a wave.
#pragma once

#include <memory>
#include <vector>

#include "game/battle/engine/fighter/battle_character_status.h"

namespace battle {

class BattleWaveStatus {
  public:
    static constexpr int SortieMax = 3;  // a boss takes the field with all that belongs to it

    std::vector<std::unique_ptr<BattleCharacterStatus>> m_Characters;  // never changes
    FighterList m_SortieCharacters;   // the slots on the field; none in an empty one
    FighterList m_StandbyCharacters;  // none where one was sent out

    explicit BattleWaveStatus(std::vector<std::unique_ptr<BattleCharacterStatus>> fighters);

    void Setup(int sortieCount);
    void SetupSortieCharacters(int sortieCount);
    void SetupStandbyCharacters();

    // Fills a slot with the next who waits, or empties it. True when someone came.
    bool SwapCharacter(int slot);

    BattleCharacterStatus* Boss() const;
    bool HasBoss() const { return Boss() != nullptr; }
    bool IsBeaten() const;        // nobody stands, or the boss has fallen
    bool IsBossChanging() const;  // a hit has brought it into heat or break; the end of the turn will tell
    // Filled slots and those who wait. A fallen fighter counts until its slot has been dealt with.
    int AliveCount() const;

    BattleCharacterStatus* At(int rosterIndex) const {
        const auto index = static_cast<size_t>(rosterIndex);
        return index < m_Characters.size() ? m_Characters[index].get() : nullptr;
    }
    bool IsSortieCharacter(const BattleCharacterStatus* fighter) const {
        for (const BattleCharacterStatus* other : m_SortieCharacters)
            if (other == fighter) return fighter != nullptr;
        return false;
    }
    bool IsSortieCharacter(int rosterIndex) const;
    bool IsStandbyCharacter(const BattleCharacterStatus* fighter) const;

    // Places in the roster, on the field and among those who wait; -1 for nobody.
    int GetCharacterIndex(const BattleCharacterStatus* fighter) const;
    int GetCharacterIndexFromSortie(int slot) const;
    int GetCharacterIndexFromStandby(int place) const;  // not called yet
    int GetSortieCharacterIndex(const BattleCharacterStatus* fighter) const;
    int GetStandbyCharacterIndex(const BattleCharacterStatus* fighter) const;  // not called yet
};

}  // namespace battle
