#include "game/battle/unopened/battle_interludes.h"

namespace battle {

void BattleInterludes::PlayWaitScene(UpdateSequenceFunction next) {
    conditions_.m_CurrentPlayEffectId = ConditionEffects::AfterAction;
    BattleSceneControl::PlayWaitScene(next);
}

void BattleInterludes::PlayAction(UpdateSequenceFunction next) {
    conditions_.RenewLasting();
    BattleSceneControl::PlayAction(next);
}

void BattleInterludes::PlayStatusEffect() {
    view_->wait.RefreshCharacterAnime();
    const BattleWaitScene* scene = view_->wait.m_BattleWaitScene.Get();
    if (scene && conditions_.ShowNext(*scene, *m_Information->m_CurrentTeam)) {
        UpdateSequence = nullptr;
        return view_->wait.ResumeBattleWaitScene(WaitFor(&BattleInterludes::EndCurrentScene));
    }
    using enum ConditionEffects::Phase;
    ConditionEffects::Phase& phase = conditions_.m_CurrentPlayEffectId;
    if (phase != AfterAction)
        UpdateSequence =
            phase == Lasting ? &BattleInterludes::EndCurrentScene : &BattleInterludes::PlayAnmScene;
    phase = phase == AfterAction ? Lasting : phase == Lasting ? BeforeAction : None;
}

void BattleInterludes::SceneUpdate() {
    view_->reactions.Settle(view_->action.SceneOfTargets());
    OfferSkip();
}

void BattleInterludes::StartTurnFade(Callback<> ended) {
    BattleFilms::Play(Inspector().m_TurnFade.Get(), std::move(ended), {.toOffset = -12});
}

void BattleInterludes::EndTurnFade(Callback<> ended) {
    BattleFilms::Play(Inspector().m_TurnFade.Get(), std::move(ended), {.fromOffset = 12, .toOffset = 24});
}

bool BattleInterludes::IsBattleWaitRemake() const {
    const auto isAsNoted = [](const std::vector<bool>& alives, const BattleWaveStatus& side) {
        return std::ranges::equal(alives, side.m_Characters, {}, {}, &BattleCharacterStatus::IsAlive);
    };
    const BattleWaitScene* scene = view_->wait.m_BattleWaitScene.Get();
    return scene && !(isAsNoted(scene->m_PlayerAlives, *m_Information->m_CurrentTeam) &&
                      isAsNoted(scene->m_EnemyAlives, *m_Information->m_CurrentWave));
}

void BattleInterludes::GetRetreatCharacters() const {
    BattleWaitScene* scene = view_->wait.m_BattleWaitScene.Get();
    if (!scene) return;
    for (auto& record : scene->GetCharacters())
        if (record.Character)
            if (auto* const* fighter = std::any_cast<BattleCharacterStatus*>(&record.Character->m_ExtraData))
                record.m_isAlive = (*fighter)->IsAlive();
    scene->UpdateCharacterActive();
}

}  // namespace battle
