// Resolves an action at the head of a turn, before anything of it is shown: who acts, with what, on whom, and
// every hit. While it is shown, its hits are taken from here one by one and move the gauges.
#pragma once

#include <memory>

#include "game/battle/engine/battle_information.h"
#include "game/battle/engine/icharacter.h"

class Object;

namespace battle {

class BattleAction : public ICharacter {
  public:
    static constexpr int AbilityGaugeUpRatio = 10;          // for a team member who attacks
    static constexpr int OnDamageAbilityGaugeUpRatio = 20;  // for a team member who is hit
    static constexpr int HeatGaugeUpRatio = 10;             // for an enemy who is hit
    static constexpr int BreakGaugeUpRatio = 20;  // what a boss loses to a weapon that it is weak to
    static constexpr int MaxCombo = 3;

    BattleAction();

    bool IsCharacterLive(int index) override { return !IsCharacterDead(index); }
    bool IsCharacterDead(int index) override;
    bool IsDamageEnable(int index, BattleAttackStatus::Damage& hit) override;

    // A hit has been applied, and its number is shown by `number`.
    virtual void OnDamage(const BattleAttackStatus::Damage& hit, Object* number);

    // Every hit that no number has taken, as its number would apply it.
    void ApplyPendingHits();

    // Queues the fighter's ability behind the action being played.
    void OnAbilityStandby(BattleCharacterStatus& fighter);

  protected:
    std::unique_ptr<BattleInformation> m_Information;
    BattleTimelineItem m_TimelineItem;  // names nobody before the first action and after the entry of a boss
    BattleAttackStatus m_BattleAttackStatus;  // without attacker when no action was played
    FighterList m_Targets;
    FighterList m_SceneTeamMember;  // who acts or is aimed at comes first
    FighterList m_SceneWaveMember;
    FighterList m_UpdatedAbilityGaugeList;  // whose gauges this action has moved
    int m_AbilityCombo = 0;                 // abilities in a row

    BattleTimelineItem SetupScene();
    virtual void StartDropItem(std::vector<DropItem> items, Object* number);

  private:
    BattleTimelineItem CalcActionCharacter();
    void SetupAction(const BattleTimelineItem& item);
    const BattleAttackInfo* ChooseAttack(BattleCharacterStatus& attacker, const BattleTimelineItem& item);
    const BattleAttackInfo* SetupAbility(BattleCharacterStatus& attacker,
                                         std::optional<AbilityStatus>& ability);
    bool CanAction(const BattleCharacterStatus& fighter) const;
    void CalcDamage(const BattleAttackInfo& info);
    void ChooseSpecialAnimation();
    void CalcRecovery(const BattleAttackInfo& info);

    const FighterList& GetTargets(const AttackRange& range, BattleCharacterStatus& attacker);
    BattleCharacterStatus* FighterInScene(int index) const;
    void MoveGauges(BattleCharacterStatus* target, const BattleAttackStatus::Damage* hit);
};

}  // namespace battle
