#include "game/battle/engine/turn/battle_wave_status.h"

#include <algorithm>

#include "engine/base/log.h"

namespace battle {

namespace {

int PlaceOf(const BattleCharacterStatus* fighter, const FighterList& list) {
    if (!fighter) return -1;
    const auto found = std::ranges::find(list, fighter);
    return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

BattleCharacterStatus* FighterAt(int place, const FighterList& list) {
    return static_cast<size_t>(place) < list.size() ? list[static_cast<size_t>(place)] : nullptr;
}

}  // namespace

BattleWaveStatus::BattleWaveStatus(std::vector<std::unique_ptr<BattleCharacterStatus>> fighters)
    : m_Characters(std::move(fighters)) {
    Setup(HasBoss() ? static_cast<int>(m_Characters.size()) : SortieMax);
}

void BattleWaveStatus::Setup(int sortieCount) {
    Log::Info("ボスか?{} : 出撃キャラ人数 = {}", HasBoss(), sortieCount);
    SetupSortieCharacters(sortieCount);
    SetupStandbyCharacters();
}

void BattleWaveStatus::SetupSortieCharacters(int sortieCount) {
    m_SortieCharacters.clear();
    for (const auto& fighter : m_Characters) {
        if (static_cast<int>(m_SortieCharacters.size()) >= sortieCount) break;
        m_SortieCharacters.push_back(fighter.get());
        Log::Info("出撃中キャラクターに設定 : {} : index = {}", fighter->m_CharacterName,
                  m_SortieCharacters.size());
    }
}

void BattleWaveStatus::SetupStandbyCharacters() {
    m_StandbyCharacters.clear();
    for (size_t i = m_SortieCharacters.size(); i < m_Characters.size(); i++)
        m_StandbyCharacters.push_back(m_Characters[i].get());
}

bool BattleWaveStatus::SwapCharacter(int slot) {
    BattleCharacterStatus* next = nullptr;
    for (BattleCharacterStatus*& waiting : m_StandbyCharacters)
        if (waiting) {
            next = std::exchange(waiting, nullptr);
            break;
        }
    m_SortieCharacters[static_cast<size_t>(slot)] = next;
    return next != nullptr;
}

BattleCharacterStatus* BattleWaveStatus::Boss() const {
    const auto boss = std::ranges::find_if(m_Characters, &BattleCharacterStatus::IsBoss);
    return boss == m_Characters.end() ? nullptr : boss->get();
}

bool BattleWaveStatus::IsBeaten() const {
    if (const BattleCharacterStatus* boss = Boss()) return !boss->IsAlive();
    return std::ranges::none_of(m_Characters, &BattleCharacterStatus::IsAlive);
}

bool BattleWaveStatus::IsBossChanging() const {
    const BattleCharacterStatus* boss = Boss();
    return boss &&
           ((boss->IsAbilityReady() && !boss->m_IsHeat) || (boss->m_GuardGauge < 1 && !boss->m_IsBreak));
}

int BattleWaveStatus::AliveCount() const {
    const auto isThere = [](const BattleCharacterStatus* fighter) { return fighter != nullptr; };
    return static_cast<int>(std::ranges::count_if(m_SortieCharacters, isThere) +
                            std::ranges::count_if(m_StandbyCharacters, isThere));
}

bool BattleWaveStatus::IsSortieCharacter(int rosterIndex) const { return IsSortieCharacter(At(rosterIndex)); }
bool BattleWaveStatus::IsStandbyCharacter(const BattleCharacterStatus* fighter) const {
    return PlaceOf(fighter, m_StandbyCharacters) >= 0;
}

int BattleWaveStatus::GetCharacterIndex(const BattleCharacterStatus* fighter) const {
    for (size_t i = 0; i < m_Characters.size(); i++)
        if (m_Characters[i].get() == fighter) return static_cast<int>(i);
    return -1;
}

int BattleWaveStatus::GetCharacterIndexFromSortie(int slot) const {
    return GetCharacterIndex(FighterAt(slot, m_SortieCharacters));
}
int BattleWaveStatus::GetCharacterIndexFromStandby(int place) const {
    return GetCharacterIndex(FighterAt(place, m_StandbyCharacters));
}
int BattleWaveStatus::GetSortieCharacterIndex(const BattleCharacterStatus* fighter) const {
    return PlaceOf(fighter, m_SortieCharacters);
}
int BattleWaveStatus::GetStandbyCharacterIndex(const BattleCharacterStatus* fighter) const {
    return PlaceOf(fighter, m_StandbyCharacters);
}

}  // namespace battle
