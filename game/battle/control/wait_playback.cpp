#include "game/battle/control/wait_playback.h"

namespace battle {

namespace {

using SceneType = BattleScene::SceneType;

constexpr int bossNode = -2;

}  // namespace

void WaitPlayback::RefreshBattleWaitScene() {
    scenes_.RemovePlayingScene(SceneType::BattleWait);
    CreateBattleWaitScene();
}

void WaitPlayback::CreateBattleWaitScene() {
    constexpr const char* model = "battle_wait/battle_wait";
    cast_.m_SetupCharacterData = SetupCharacterData(SceneType::BattleWait);
    BattleScene* scene =
        scenes_.BuilderFor(model, {facts_.owner, [this] { scenes_.ResetBackground(); }}).Build();
    if (!scene) return Log::Error("シーンの再生に失敗しました。 {}", model);
    scenes_.SetPlayingScene(SceneType::BattleWait, *scene);
    scene->SetupFromSceneSetting();
    m_BattleWaitScene = scene->object().Add<BattleWaitScene>();
    m_BattleWaitScene->SetPlayerAlives(facts_.battle.m_CurrentTeam->m_Characters);
    m_BattleWaitScene->SetEnemyAlives(facts_.battle.m_CurrentWave->m_Characters);
}

void WaitPlayback::RefreshCharacterAnime() const {
    if (!m_BattleWaitScene) return;
    for (const auto& record : m_BattleWaitScene->GetCharacters())
        if (BattleCharacter* fighter = record.Character.Get();
            fighter && fighter->m_AnimeNumber != Anime::Standing)
            m_BattleWaitScene->m_Scene->SetupCharacterNode(fighter->object(), fighter->m_CharacterIndex,
                                                           Anime::Standing);
}

void WaitPlayback::ComeBackFrom(const BattleTimelineItem& item, const FighterList& fallen) {
    if (!m_BattleWaitScene) return;
    if (item.CharacterIndex != 0) m_BattleWaitScene->SetupComebackAnimation(!item.IsPlayer());
    BattleScene& scene = *m_BattleWaitScene->m_Scene;
    if (const BattleCharacterStatus* attacker = facts_.attack.m_AttackCharacter; attacker && item.IsPlayer())
        BattleCast::ChangePlayAnime(scene, *attacker, Anime::Return);
    for (const BattleCharacterStatus* fighter : fallen)
        if (BattleCharacter* next =
                fighter->IsEnemy() ? nullptr : BattleCast::ChangePlayAnime(scene, *fighter, Anime::Entry)) {
            next->object().SetActive(false);
            newcomer_ = next;
            const auto slot = static_cast<size_t>(fighter->m_CharacterIndex - 1);
            facts_.battle.m_CurrentTeam->m_SortieCharacters[slot]->isAwaited = true;
        }
}

void WaitPlayback::ReplayBattleWaitScene(Callback<> ended) const {
    if (!m_BattleWaitScene) return ended();
    m_BattleWaitScene->object().SetActive(true);
    m_BattleWaitScene->PlayComeBackAnimation({facts_.owner, [this, ended] { ResumeBattleWaitScene(ended); }});
}

void WaitPlayback::ResumeBattleWaitScene(Callback<> ended) const {
    if (!m_BattleWaitScene) return ended();
    scenes_.ResetBackground();  // not before the scene has started: that sorts it
    facts_.battle.m_CurrentTeam->SetAwaited(false);
    if (newcomer_) {
        newcomer_->onCharacterAnimeEnd = {facts_.owner, [ended](BattleCharacter&) { ended(); }};
        ended = {};
    }
    m_BattleWaitScene->m_Scene->OnSceneAnimeEndCallback = std::move(ended);
    m_BattleWaitScene->Resume();
}

bool WaitPlayback::PlayAnime(const BattleCharacterStatus& fighter, int animation,
                             BattleCharacter::CharacterAnimeEndHandler ended) const {
    if (!m_BattleWaitScene) return Log::Error("BattleWaitSceneが存在していません"), false;
    const int node = IsOfBoss(&fighter) ? bossNode : NodeOf(fighter);
    for (const auto& record : m_BattleWaitScene->GetCharacters()) {
        if (!record.Character || record.Character->m_CharacterIndex != node) continue;
        BattleCharacter* built =
            BattleCast::Rebuild(*m_BattleWaitScene->m_Scene, *record.Character, node, animation);
        if (!built) continue;
        built->onCharacterAnimeEnd = std::move(ended);
        return true;
    }
    return false;
}

}  // namespace battle
