#include "game/battle/engine/battle_outcome.h"

#include <fmt/format.h>

#include <algorithm>
#include <iterator>

#include "engine/base/log.h"

namespace battle {

namespace {

template <class Counts>
std::string JoinIds(const BattleWaveStatus& side, int BattleCharacterStatus::* id, Counts counts) {
    std::string ids;
    for (const auto& fighter : side.m_Characters)
        if (counts(*fighter))
            fmt::format_to(std::back_inserter(ids), "{}{}", ids.empty() ? "" : "|", (*fighter).*id);
    return ids;
}

}  // namespace

BattleOutcome::BattleOutcome(const BattleInformation& battle, BattleResult result)
    : result(result), turnCount(battle.m_TurnCount), abilityUseCount(battle.m_AbilityUseCount) {
    const BattleWaveStatus& team = *battle.m_CurrentTeam;
    int most = 0;
    for (const auto& fighter : team.m_Characters)
        if (!fighter->m_Friends) most = std::max(most, fighter->m_TotalDamage);

    mvpIds = JoinIds(team, &BattleCharacterStatus::m_TOVCardID, [most](const BattleCharacterStatus& fighter) {
        return !fighter.m_Friends && fighter.m_TotalDamage == most;
    });
    alivePlayers = JoinIds(team, &BattleCharacterStatus::m_CharacterID,
                           [](const BattleCharacterStatus& fighter) { return fighter.IsAlive(); });
    if (battle.m_CurrentWave)
        aliveParts =
            JoinIds(*battle.m_CurrentWave, &BattleCharacterStatus::m_CharacterID,
                    [](const BattleCharacterStatus& enemy) { return enemy.IsParts() && enemy.IsAlive(); });
    Log::Info("クエストリザルト : MVP = {} : 生存味方 = {} : 生存部位 = {} : アビリティ使用回数 : {}", mvpIds,
              alivePlayers, aliveParts, abilityUseCount);
}

namespace {
int Countable(int stones) { return std::clamp(stones, 0, 999'999'999); }  // a reply could contain any number
}  // namespace

ContinueCost::ContinueCost(int paidStones, int freeStones)
    : paid(Countable(paidStones)),
      free(Countable(freeStones)),
      paidAfter(paid),
      freeAfter(free),
      after(std::max(paid + free - Stones, 0)) {
    if (paid + free < Stones) {
        Log::Info("時空石が足りません。");
        return;
    }
    freeAfter = std::max(free - Stones, 0);
    paidAfter = after - freeAfter;
}

std::string ContinueCost::Message() const {
    return fmt::format(
        "【時空石】を{6}個使用してコンティニューを行いますか。\n操作キャラクターのシールドエネルギーが全回復した状態で\n"
        "継続されます\n\n【時空石】は無償分から先に消費されます。\n\n所持【時空石】: {0}個\n(有償分: {1}個 無償分: {2}個)\n"
        "使用後【時空石】: {3}個\n(有償分: {4}個 無償分: {5}個)",
        paid + free, paid, free, after, paidAfter, freeAfter, Stones);
}

}  // namespace battle
