#include "game/battle/stage/players/audio_enable_player.h"

#include "engine/ui/canvas.h"
#include "game/assets/resource_manager.h"
#include "game/audio/simple_audio_manager.h"

namespace battle {

namespace {

constexpr float fieldEdge = 18, screenEdge = 5.68f;  // the largest x of fighters and of anything on a canvas
constexpr float widestPan = 1.0f / 3;
constexpr double longestKept = 3;  // seconds; a longer sound stops with its shot, which may end early

}  // namespace

void AudioEnablePlayer::OnEnable() {
    if (m_AssetBundleName.empty()) return;
    const float edge = object().GetInParents<Canvas>() ? screenEdge : fieldEdge;
    OnPlay({.playing = {this, [this](Audio* audio) { m_Audio = audio; }},
            .pan = std::clamp(object().WorldPosition().x / edge, -1.0f, 1.0f) * widestPan});
}

void AudioEnablePlayer::OnDisable() {
    const Ref<Audio> audio = std::exchange(m_Audio, {});
    if (audio && audio->GetClip()->Seconds() > longestKept) OnStop(*audio);
}

void SoundEffectEnablePlayer::OnPlay(SoundHandlers handlers) {
    SimpleAudioManager::Instance()->PlaySECache(m_AssetBundleName, std::move(handlers));
}

void SoundEffectEnablePlayer::OnStop(Audio& audio) { SimpleAudioManager::Instance()->StopSE(&audio); }

void VoiceEnablePlayer::OnPlay(SoundHandlers handlers) {
    const std::string bundle = ResourceManager::GetResourcePath(ResourceManager::Voice, m_TOVID);
    SimpleAudioManager::Instance()->PlayVoiceCache(m_AssetBundleName, bundle, std::move(handlers));
}

void VoiceEnablePlayer::OnStop(Audio& audio) { SimpleAudioManager::Instance()->StopVoice(&audio); }

}  // namespace battle
