#include "game/battle/control/battle_scenes.h"

#include "game/battle/engine/battle_status_manager.h"
#include "game/battle/stage/lists/common_lists.h"
#include "game/battle/stage/render_layers.h"
#include "game/battle/stage/sorting/battle_sort_base.h"

namespace battle {

namespace {

using SceneType = BattleScene::SceneType;

const std::map<SceneType, int> movieNumbers = {{SceneType::Opening, 1},
                                               {SceneType::BossEntry, 2},
                                               {SceneType::NextWave, 3},
                                               {SceneType::Comeback, 4},
                                               {SceneType::Victory, 5}};

}  // namespace

BattleScenes::BattleScenes(const BattleFacts& facts, BattleCast& cast, const BattleFilms& films)
    : facts_(facts), cast_(cast), films_(films) {
    CreateBackground();
}

void BattleScenes::CreateBackground() {
    BattleCharacter::Builder builder;
    builder.BaseModelPrefabs = BattleStatusManager::Background;
    builder.BaseEffectList = facts_.owner->Get<CommonEffectList>();
    m_Background = builder.Build();
    if (!m_Background) return Log::Error("this battle has no background");
    SetupBackgroundLayers(m_Background->object());
}

void BattleScenes::ResetBackground() const {
    if (m_Background) BattleScene::PutBack(*m_Background);
}

BattleScene::Builder BattleScenes::BuilderFor(std::string_view model, Callback<> onEnd) const {
    BattleScene::Builder builder;
    builder.SetBaseModel(model);
    builder.SetBattleSetting(fmt::format("{}_setting", model));
    builder.Background = m_Background;
    builder.SceneAnimeEndCallback = std::move(onEnd);
    cast_.SetHandlers(builder);
    builder.OnStartSprite = {facts_.owner,
                             [this](const SpriteAnimParam& param) { return films_.OnStartSprite(param); }};
    builder.BaseEffectList = facts_.owner->Get<CommonEffectList>();
    builder.BaseSoundEffectList = facts_.owner->Get<CommonSoundEffectList>();
    builder.BaseSpriteAnimList = facts_.owner->Get<CommonSpriteAnimList>();
    builder.BaseCutinList = facts_.owner->Get<CutinSpriteList>();
    builder.CharacterInterface = &facts_.action;
    return builder;
}

void BattleScenes::PlayMovie(SceneType type, Callback<> ended) {
    DestroyAnmScene();
    cast_.m_SetupCharacterData = SetupCharacterData(type);
    const std::string model = fmt::format("Character/Movie/0000/anm{:02}", movieNumbers.at(type));
    BattleScene::Builder builder = BuilderFor(model, ended);
    builder.SetEffectParamList("EffectInfo/Characters/Movie/ch0000");
    builder.SetSoundEffectParamList("AudioInfo/SE/Characters/Movie/ch0000");
    builder.SetSpriteParamList("BattleScene/SpriteAnim/Characters/Movie/ch0000");
    builder.CharacterParamPathPrefix = "Movie/ch0000/";
    m_MovieScene = builder.Build();
    if (!m_MovieScene) return Log::Error("シーンの再生に失敗しました。 {}", model), ended();

    m_MovieScene->SetupFromSceneSetting();
    AddSortingObjects(m_MovieScene->object());
    const BattleCharacterStatus* winner = facts_.attack.m_AttackCharacter;
    if (type == SceneType::Victory && winner && !winner->IsEnemy())
        BattleCast::ChangePlayAnime(
            *m_MovieScene, facts_.battle.m_CurrentTeam->GetSortieCharacterIndex(winner) + 1, Anime::Cheer);
}

BattleScene* BattleScenes::Playing(SceneType type) const {
    const auto found = m_PlayingScenes.find(type);
    return found == m_PlayingScenes.end() ? nullptr : found->second.Get();
}

void BattleScenes::SetPlayingScene(SceneType type, BattleScene& scene) {
    if (Playing(type)) return Log::Error("{}は再生中です", BattleScene::NameOf(type));
    m_PlayingScenes[type] = &scene;
    if (type == SceneType::Attack) cast_.attackScene = &scene;
}

void BattleScenes::RemovePlayingScene(SceneType type) {
    if (BattleScene* scene = Playing(type)) scene->object().Destroy();
}

Object& BattleScenes::RootObject() {
    if (!m_RootObject) m_RootObject = Object::Create("RootObject");
    return *m_RootObject;
}

void BattleScenes::DestroyAnmScene() {
    ResetBackground();
    RemovePlayingScene(SceneType::Attack);
    RemovePlayingScene(SceneType::Defense);
    if (m_RootObject) m_RootObject->Destroy();
    if (m_MovieScene) m_MovieScene->object().Destroy();
}

void BattleScenes::OnSkip() const {
    for (const auto& [type, scene] : m_PlayingScenes)
        if (scene) scene->SkipTo(m_SkipTargetFrame);
}

bool BattleScenes::CanSkip() const {
    const BattleScene* action = Playing(SceneType::Attack);
    return action && action->IsBefore(m_SkipTargetFrame);
}

}  // namespace battle
