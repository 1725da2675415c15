#include "game/battle/control/battle_scene_control.h"

#include "game/api/shell.h"
#include "game/app/audio/simple_audio_manager.h"
#include "game/app/options/option_dialog.h"
#include "game/app/options/option_manager.h"
#include "game/app/scenes/transition_manager.h"
#include "game/battle/control/battle_voice_controller.h"
#include "game/battle/control/quest_requests.h"
#include "game/battle/hud/hud_util.h"
#include "game/battle/hud/team/sortie_status_view.h"
#include "game/battle/setup/battle_resource.h"
#include "game/battle/setup/battle_tutorial.h"
#include "game/battle/stage/players/anime_end.h"
#include "game/data/common_data.h"
#include "game/ui/dialog/simple_dialog.h"
#include "game/ui/touch/touch_animation_manager.h"

namespace battle {

namespace {

using SceneType = BattleScene::SceneType;

// Some shows count frames, so a long frame brings their end no nearer than a usual one.
constexpr float longestFrame = 0.15f;

void ShowTouchEffects(bool areShown) {
    if (auto* effects = TouchAnimationManager::Instance()) effects->setIsView(areShown);
}

void ReleaseResources() {
    if (BattleResource* resource = BattleResource::Existing()) resource->Release();
}

}  // namespace

void BattleSceneControl::Awake() {
    if (!BattleRules::Start(BattleRandom(seed))) Shell::OpenScene("Title");
}

void BattleSceneControl::CreateScenes() {
    m_Infomation->m_VoiseController = std::make_unique<BattleVoiceController>();
    const BattleFacts facts{this, *this, *m_Infomation, m_BattleAttackStatus, m_Targets, Inspector()};
    view_.reset(new View{facts, {facts, m_WaitTurnEndCount, m_LastRetreatCharacter}});
}

void BattleSceneControl::Update() {
    BattleRules::Update();
    waited_ += std::min(Game::Current().DeltaTime(), longestFrame);
    if (afterShow_ && waited_ > LongestShow) {
        Log::Error("what the battle shows does not end");
        afterShow_.Once();
    }
}

// After a win the result still shows pictures of the battle.
void BattleSceneControl::OnDestroy() {
    if (BattleParameter::Instance().m_Result != BattleResult::Win) ReleaseResources();
    if (auto* audio = SimpleAudioManager::Existing()) audio->ReleaseLoadedClips();
}

Callback<> BattleSceneControl::WaitFor(UpdateSequenceFunction next) {
    return WaitFor({this, [this, next] { UpdateSequence = next; }});
}

Callback<> BattleSceneControl::WaitFor(Callback<> then) {
    afterShow_ = std::move(then);
    waited_ = 0;
    return {this, [this, show = ++shows_] {
        if (show == shows_) afterShow_.Once();
    }};
}

void BattleSceneControl::PlayOpening(UpdateSequenceFunction next) {
    SortieStatusView::ForceDisableHilight = true;
    view_->scenes.PlayMovie(SceneType::Opening, WaitFor(next));
}

void BattleSceneControl::PlayBossEntry(UpdateSequenceFunction next) {
    SortieStatusView::ForceDisableHilight = true;
    Show(Inspector().m_RadarControl, false);
    view_->scenes.PlayMovie(SceneType::BossEntry, WaitFor(next));
}

// One at a time. A failure is for the resources to deal with: they try again, or lead to the title.
bool BattleSceneControl::AreModelsLoaded() {
    BattleResource& resource = *BattleResource::Instance();
    for (const BattleCharacterStatus* fighter : m_Infomation->m_CurrentTeam->m_SortieCharacters) {
        if (!fighter || resource.LoadedCharacterIds.contains(fighter->m_ModelId)) continue;
        Show(Inspector().m_LoadingIcon, true);
        resource.DownloadComplete = {this, [this] {
            Show(Inspector().m_LoadingIcon, false);
            UpdateSequence = &BattleSceneControl::SetupNextScene;
        }};
        resource.AddLoadFbx(fighter->m_ModelId, fighter->m_TextureID);
        return false;
    }
    return true;
}

void BattleSceneControl::SetupWaitScene() {
    Show(Inspector().m_RadarControl, false);
    view_->scenes.DestroyAnmScene();
    view_->wait.RefleshBattleWaitScene();
    view_->wait.RefleshCharacterAnime();
    view_->wait.ComeBackFrom(m_TimeLineItem, std::exchange(view_->reactions.m_RetreatCharacters, {}));
}

void BattleSceneControl::PlayWaitScene(UpdateSequenceFunction next) {
    view_->conditions.m_CurrentPlayEffectId = ConditionEffects::AfterAction;
    view_->wait.ReplayBattleWaitScene(WaitFor(next));
}

void BattleSceneControl::RemoveWaitScene() { view_->scenes.RemovePlayingScene(SceneType::BattleWait); }

void BattleSceneControl::PlayNextScene() {
    SortieStatusView::ForceDisableHilight = false;
    BattleRules::PlayNextScene();
}

void BattleSceneControl::PlayAction(UpdateSequenceFunction next) {
    isActionOpen_ = true;
    view_->conditions.RenewLasting();
    view_->action.StartScene(m_TimeLineItem, WaitFor(next));
    Inspector().ShowCombo(m_AbilityCombo);
}

// A clip that outlasts its turn must not reach who has come into the slot since.
bool BattleSceneControl::IsDamageEnable(int index, BattleAttackStatus::Damage& hit) {
    return isActionOpen_ && BattleRules::IsDamageEnable(index, hit);
}

void BattleSceneControl::StartDropItem(std::vector<DropItem> items, Object* number) {
    view_->films.StartDropItem(std::move(items), number);
}

// Once nothing plays any more, the hits and reactions that were not shown never will be.
void BattleSceneControl::RetreatCharacters() {
    view_->reactions.Settle(view_->action.SceneOfTargets());
    const bool isPlaying = view_->action.IsPlaying() || view_->reactions.IsAnyPlaying();
    if (m_WaitTurnEndCount > 0 && isPlaying && waited_ <= LongestShow) return;
    ApplyPendingHits();
    view_->reactions.Close();
    isActionOpen_ = false;
}

void BattleSceneControl::PlayBossHeat(UpdateSequenceFunction next) {
    BattleFilms::Announce(Inspector().m_BossHeatEffect.Get(), WaitFor(next));
}

void BattleSceneControl::PlayBossBreak(UpdateSequenceFunction next) {
    const Callback<> goOn{this, [this, next] { UpdateSequence = next; }};
    BattleFilms::Announce(
        Inspector().m_BossBreakEffect.Get(),
        WaitFor({this, [goOn] { BattleTutorial::OnBreakEnd ? BattleTutorial::OnBreakEnd(goOn) : goOn(); }}));
}

// The radar stays until the next scene stands.
void BattleSceneControl::PlayRadar(bool isDeadBoss) {
    WatchRadar(WaitFor({this, [this, isDeadBoss] { OnRadarEnd(isDeadBoss); }}));
}

Routine BattleSceneControl::WatchRadar(Callback<> ended) {
    if (RadarControl* radar = Inspector().m_RadarControl.Get()) {
        radar->object().SetActive(true);
        radar->SearchStart(m_SceneWaveMember.empty() ? nullptr : m_SceneWaveMember.front());
        if (auto* message = radar->Get<AnimeEndMessage>()) message->OneshotAnimeEnd = ended;
        const Ref<Animator> clip = radar->Get<Animator>();
        while (clip && clip->IsOn() && clip->IsPlaying()) co_await NextFrame();
    }
    ended();
}

void BattleSceneControl::PlayFinish(UpdateSequenceFunction next) {
    BattleFilms::Play(Inspector().m_BattleFinish.Get(), WaitFor(next));
}

void BattleSceneControl::OnSkip() {
    if (view_) view_->scenes.OnSkip();
}

void BattleSceneControl::ShowSkip(bool isShown) {
    Show(Inspector().m_SkipButton, isShown);
    BattleSetting::Instance().EnableSkip = isShown;
}

void BattleSceneControl::ConfigButtonClick() {
    if (!view_ || IsEnded()) return;
    StopBattleTime();
    OptionDialog::Create({this, [this] { ResultLoadButtonClick(); }}, {this, [this] { ResumeBattleTime(); }},
                         false)
        ->Show();
}

void BattleSceneControl::StopBattleTime() {
    ShowTouchEffects(false);
    Game::Current().timeScale = 0;
}

void BattleSceneControl::ResumeBattleTime() {
    ShowTouchEffects(true);
    Game::Current().timeScale = BattleSetting::Instance().Speed;
}

bool BattleSceneControl::CanContinue() const {
    return BattleParameter::Instance().m_ResponseQuestStart.has_value();
}

void BattleSceneControl::ShowContinueDialog() {
    StopBattleTime();
    const ContinueCost cost(CommonData::_header.PaymentCurrency(), CommonData::_header.FreeCurrency());
    SimpleDialog::CreateTwoButton("コンティニュー", cost.Message(), {this, [this] { ConnectContinue(); }},
                                  {this, [this] {
        EndGame();
    }})->Show();
}

void BattleSceneControl::ConnectContinue() {
    const auto goOn = [this] {
        OnSucsessQuestContinueApi();
        ResumeBattleTime();
    };
    RequestContinue(this, {this, goOn}, {this, [this] { OnFailedQuestContinueApi(); }});
}

void BattleSceneControl::SendQuestResult(const BattleOutcome& outcome) {
    Game::Current().timeScale = 1;
    BattleParameter::Instance().m_Result = outcome.result;
    m_MVPIDs = outcome.mvpIds;
    RequestResult(this, outcome,
                  {this, [this](ResponseQuestResult& reply) { OnSucsessQuestResultApi(reply); }},
                  {this, [this] { OnFailedQuestResutApi(); }});
}

void BattleSceneControl::OnSucsessQuestResultApi(ResponseQuestResult& reply) {
    reply.MvpIds = m_Result == BattleResult::Win ? m_MVPIDs : "";
    BattleParameter::Instance().m_ResponseQuestResult = std::move(reply);
    OptionManager::setAlarmApRecovery();
    TransitionManager::Instance()->LoadScene("Result");
}

void BattleSceneControl::OnFailedQuestResutApi() {
    ReleaseResources();
    BattleParameter::Instance().Release();
    Shell::OpenScene("Title");
}

void BattleSceneControl::PlayRetreatAnime(const BattleCharacterStatus& fallen,
                                          BattleCharacter::CharacterAnimeEndHandler ended) {
    UpdateSequence = nullptr;
    view_->wait.PlayRetreatAnime(fallen, std::move(ended));
}

void BattleSceneControl::PlayStatusEffect() {
    view_->wait.RefleshCharacterAnime();
    const BattleWaitScene* scene = view_->wait.m_BattleWaitScene.Get();
    if (scene && view_->conditions.ShowNext(*scene, *m_Infomation->m_CurrentTeam)) {
        UpdateSequence = nullptr;
        return view_->wait.ResumeBattleWaitScene(WaitFor(&BattleSceneControl::EndCurrentScene));
    }
    using enum ConditionEffects::Phase;
    ConditionEffects::Phase& phase = view_->conditions.m_CurrentPlayEffectId;
    if (phase != AfterAction)
        UpdateSequence =
            phase == Lasting ? &BattleSceneControl::EndCurrentScene : &BattleSceneControl::PlayAnmScene;
    phase = phase == AfterAction ? Lasting : phase == Lasting ? BeforeAction : None;
}

// Offers the skip only while it would do something.
void BattleSceneControl::SceneUpdate() {
    view_->reactions.Settle(view_->action.SceneOfTargets());
    view_->scenes.CanSkip() ? SkipEnable() : SkipDisable();
}

void BattleSceneControl::StartTurnFade(Callback<> ended) {
    BattleFilms::Play(Inspector().m_TurnFade.Get(), std::move(ended), {.toOffset = -12});
}

void BattleSceneControl::EndTurnFade(Callback<> ended) {
    BattleFilms::Play(Inspector().m_TurnFade.Get(), std::move(ended), {.fromOffset = 12, .toOffset = 24});
}

}  // namespace battle
