// The controller of the scene "Battle": it begins the battle that was set up, lets the player pause, continue and retire,
// and reports the result. How the battle is shown it has from BattleShow, and what happens from BattleRules.
#pragma once

#include "game/battle/control/battle_show.h"

struct ResponseQuestResult;

namespace battle {

class BattleSceneControl : public BattleShow {
    FIELDS(BattleSceneControl, BattleShow, )
    ACTIONS(BattleSceneControl, ConfigButtonClick)

    const uint64_t seed = Random::Shared().Next();  // of all the battle's draws

    virtual void ConfigButtonClick();
    void StopBattleTime();
    void ResumeBattleTime();

    void Awake() override;
    void Update() override;
    void OnDestroy() override;

  protected:
    std::string m_MVPIDs;

    bool IsDecided() const;  // then it cannot be given up any more
    void SetResult(BattleResult result) override;
    bool CanContinue() const override;
    void ShowContinueDialog() override;
    virtual void ConnectContinue();
    void SendQuestResult(const BattleOutcome& outcome) override;
    void OnSuccessQuestResultApi(ResponseQuestResult& reply);
    void OnFailedQuestResultApi();

  private:
    Routine ComeBack();
    Routine OpenResult();

    bool isMenuOpen_ = false;
};

}  // namespace battle
