// Decides whom an enemy will attack.
#pragma once

namespace battle {

class BattleCharacterStatus;
class BattleInfomation;

class BattleAI {
  public:
    explicit BattleAI(BattleCharacterStatus& master) : Master(master) {}
    virtual ~BattleAI() = default;

    virtual void Run(BattleInfomation& battle) = 0;                // chooses a target
    virtual void ChangeTarget(BattleCharacterStatus* target) = 0;  // forces one

  protected:
    BattleCharacterStatus& Master;
};

// Draws a team member by hate and stays with it as long as both stand.
class SimpleEnemyAI : public BattleAI {
  public:
    using BattleAI::BattleAI;

    void Run(BattleInfomation& battle) override;
    void ChangeTarget(BattleCharacterStatus* target) override;
};

}  // namespace battle
