// Shows a battle. The rules that it derives from say what happens; it answers each of their calls with a picture, and
// tells them when that has ended. Whatever is missing or never ends, the battle goes on.
#pragma once

#include "game/battle/control/action_playback.h"
#include "game/battle/control/wait_playback.h"
#include "game/battle/engine/battle_rules.h"

namespace battle {

class BattleShow : public Component, public BattleRules {
    FIELDS(BattleShow, Component, )
    ACTIONS(BattleShow, OnSkip)

    static constexpr float LongestShow = 20;  // seconds; what takes longer is given up

    void OnSkip();
    virtual void SkipEnable() { BattleSetting::Instance().EnableSkip = true; }
    void SkipDisable() { BattleSetting::Instance().EnableSkip = false; }

    bool IsDamageEnable(int index, BattleAttackStatus::Damage& hit) override;

    void Start() override {}
    void Update() override;

  protected:
    // What the battle is shown with, from its start on.
    struct View {
        BattleFacts facts;
        BattleReactions reactions;
        BattleFilms films{facts};
        BattleCast cast{facts, reactions};
        BattleScenes scenes{facts, cast, films};
        ActionPlayback action{facts, cast, scenes};
        WaitPlayback wait{facts, cast, scenes};
    };
    std::unique_ptr<View> view_;

    BattleSceneControlInspector& Inspector() const { return *Get<BattleSceneControlInspector>(); }

    // To be handed to what is shown, and called at its end; only the first call counts.
    Callback<> WaitFor(UpdateSequenceFunction next);
    Callback<> WaitFor(Callback<> then);

    void CreateScenes() override;
    void PlayOpening(UpdateSequenceFunction next) override { PlayMovie(SceneType::Opening, next); }
    void PlayBossEntry(UpdateSequenceFunction next) override { PlayMovie(SceneType::BossEntry, next); }
    void PlayNextWave(UpdateSequenceFunction next) override { PlayMovie(SceneType::NextWave, next); }
    void PlayComeback(UpdateSequenceFunction next) override { PlayMovie(SceneType::Comeback, next); }
    bool AreModelsLoaded() override;
    void SetupWaitScene() override;
    void PlayWaitScene(UpdateSequenceFunction next) override;
    void RemoveWaitScene() override;
    void PlayNextScene() override;
    void PlayAction(UpdateSequenceFunction next) override;
    void StartDropItem(std::vector<DropItem> items, Object* number) override;
    void RetreatCharacters() override;
    void PlayFalls(UpdateSequenceFunction next) override;
    void PlayLostTurn(const BattleCharacterStatus& boss, UpdateSequenceFunction next) override;
    void PlayBossHeat(UpdateSequenceFunction next) override;
    void PlayBossBreak(UpdateSequenceFunction next) override;
    void PlayRadar(bool isDeadBoss) override;
    void PlayFinish(UpdateSequenceFunction next) override;
    void PlayFanfare(bool hasWon);  // the battle's music ends with it, and that of the result comes after it

    void OfferSkip();  // while it would do something

    // Clears the state. False: `ended` will not run.
    bool PlayRetreatAnime(BattleCharacterStatus& fallen, BattleCharacter::CharacterAnimeEndHandler ended);

  private:
    using SceneType = BattleScene::SceneType;

    void PlayMovie(SceneType type, UpdateSequenceFunction next);
    void RunStates();
    bool NeedsFrame() const;
    Routine WatchRadar(Callback<> ended);
    void OpenRadar();

    Callback<> afterShow_;
    int shows_ = 0;
    float waited_ = 0;           // for the last show
    bool isActionOpen_ = false;  // from the start of an action's scenes until its turn is settled
};

}  // namespace battle
