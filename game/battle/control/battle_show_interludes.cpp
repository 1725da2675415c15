// What BattleShow offers to controllers that show more between two actions than it does itself.
#include "game/battle/control/battle_show.h"

namespace battle {

bool BattleShow::PlayRetreatAnime(const BattleCharacterStatus& fallen,
                                  BattleCharacter::CharacterAnimeEndHandler ended) {
    UpdateSequence = nullptr;
    return view_->wait.PlayRetreatAnime(fallen, std::move(ended));
}

void BattleShow::PlayStatusEffect() {
    view_->wait.RefreshCharacterAnime();
    const BattleWaitScene* scene = view_->wait.m_BattleWaitScene.Get();
    if (scene && view_->conditions.ShowNext(*scene, *m_Information->m_CurrentTeam)) {
        UpdateSequence = nullptr;
        return view_->wait.ResumeBattleWaitScene(WaitFor(&BattleShow::EndCurrentScene));
    }
    using enum ConditionEffects::Phase;
    ConditionEffects::Phase& phase = view_->conditions.m_CurrentPlayEffectId;
    if (phase != AfterAction)
        UpdateSequence = phase == Lasting ? &BattleShow::EndCurrentScene : &BattleShow::PlayAnmScene;
    phase = phase == AfterAction ? Lasting : phase == Lasting ? BeforeAction : None;
}

// Offers the skip only while it would do something.
void BattleShow::SceneUpdate() {
    view_->reactions.Settle(view_->action.SceneOfTargets());
    view_->scenes.CanSkip() ? SkipEnable() : SkipDisable();
}

void BattleShow::StartTurnFade(Callback<> ended) {
    BattleFilms::Play(Inspector().m_TurnFade.Get(), std::move(ended), {.toOffset = -12});
}

void BattleShow::EndTurnFade(Callback<> ended) {
    BattleFilms::Play(Inspector().m_TurnFade.Get(), std::move(ended), {.fromOffset = 12, .toOffset = 24});
}

}  // namespace battle
