// The course of a battle, from its first wave to its result. It is a machine of states: each frame runs the
// current one, which sets the next, or hands over to what is shown and waits. What shows a battle derives
// from this class.
#pragma once

#include "game/battle/engine/attack/battle_action.h"
#include "game/battle/engine/battle_outcome.h"
#include "game/battle/engine/battle_setting.h"

namespace battle {

class BattleRules : public BattleAction {
  public:
    using UpdateSequenceFunction = void (BattleRules::*)();

    static constexpr int BreakGaugeDownRatio = 50;  // what a broken boss regains in each turn that it loses

    Event<> OnNextTurnHandler;  // the next action has been resolved

    // Begins with the fighters that were set up. False when a side has none.
    bool Start(BattleRandom random);
    virtual void RunState();  // the current one, once
    bool IsEnded() const { return m_IsEnded; }

    // Called by what is shown when it has ended.
    void SceneAnimeEnd() { UpdateSequence = &BattleRules::EndTurn; }
    void OnRadarEnd(bool isDeadBoss);
    void OnSuccessQuestContinueApi();
    void OnFailedQuestContinueApi() { EndGame(); }
    void ResultLoadButtonClick();  // the player gives up

  protected:
    // None while something is shown that sets the next state.
    UpdateSequenceFunction UpdateSequence = nullptr;
    BattleResult m_Result = BattleResult::Lose;
    bool m_IsTurnHeadBossHeat = false;  // a boss in heat now does not enter it again this turn
    int m_WaitTurnEndCount = 0;         // reactions that the end of the turn waits for
    BattleCharacterStatus* m_LastRetreatCharacter = nullptr;  // of the team: speaks when the battle is lost

    // The states, in the order of a battle.
    void BattleInitialize();
    virtual void BattleStartScene();
    virtual void BossEntryScene();
    void StartWave();
    void NextWaveScene();
    void SetupNextScene();
    void ReplayBattleWaitScene();
    void EndCurrentScene();
    virtual void PlayNextScene();
    void PlayAnmScene();
    void EndTurn();
    void BossHeatEffectEnd();
    void BossBreakEffectEnd() { FinishTurn(); }
    void CheckEndTurn() { SettleField(true); }
    void FallBeforeTurn();  // of those who have fallen without an action
    void SettleBeforeTurn();
    void EndWave() { UpdateSequence = &BattleRules::StartWave; }
    void Win();
    virtual void Lose();
    virtual void EndGame();

    virtual void SetResult(BattleResult result) { m_Result = result; }
    void StepTimeline();
    bool HasAnyFallen() const;  // on the field
    bool SwapWaveCharacter();   // true when the body of a boss has fallen
    virtual void MeetWave() {}  // before anybody is seen: in a room others may have fought it already
    bool CheckEndGame(bool isDeadBoss);

    // What is shown. Each sets the given state when it has ended, be it at once.
    virtual void PlayOpening(UpdateSequenceFunction next) = 0;
    virtual void PlayBossEntry(UpdateSequenceFunction next) = 0;
    virtual void PlayNextWave(UpdateSequenceFunction next) = 0;
    virtual void PlayWaitScene(UpdateSequenceFunction next) = 0;
    virtual void PlayAction(UpdateSequenceFunction next) = 0;                       // applies the hits too
    virtual void PlayFalls(UpdateSequenceFunction next) { UpdateSequence = next; }  // without an action
    virtual void PlayLostTurn(const BattleCharacterStatus& boss, UpdateSequenceFunction next) = 0;
    virtual void PlayBossHeat(UpdateSequenceFunction next) = 0;  // the boss has changed already
    virtual void PlayBossBreak(UpdateSequenceFunction next) = 0;
    virtual void PlayRadar(bool isDeadBoss) = 0;  // ends with `OnRadarEnd`
    virtual void PlayFinish(UpdateSequenceFunction next) = 0;
    virtual void ShowContinueDialog() = 0;  // ends with the answer to a continue, or with `EndGame`
    virtual void PlayComeback(UpdateSequenceFunction next) = 0;  // after a continue
    virtual void SendQuestResult(const BattleOutcome& outcome) = 0;

    // Smaller things that can be shown or asked on the way.
    virtual void CreateScenes() {}
    virtual void RemoveWaitScene() {}
    virtual bool AreModelsLoaded() { return true; }  // when not, it sets `SetupNextScene` again once they are
    virtual void SetupWaitScene() {}
    virtual void RetreatCharacters() {}  // settles reactions that have ended, and counts them out
    virtual bool CanContinue() const = 0;
    virtual bool IsAutoPlay() const { return BattleSetting::Instance().AutoMode(); }

  private:
    bool FindNextWave();
    void RunAutoPlayAI();
    void LoseTurn(BattleCharacterStatus& boss);
    void ForgetAction();
    void SettleField(bool hasTurnPassed);
    void StartBossHeat(BattleCharacterStatus& boss);
    void StartBossBreak(BattleCharacterStatus& boss);
    void FinishTurn();
    void UseWeapons();
    void FillSceneLists();
    BattleCharacterStatus* FindBoss() const;  // that stands

    bool m_IsEnded = false;
};

}  // namespace battle
