#include "game/battle/stage/players/audio_enable_player.h"

#include "engine/ui/canvas.h"
#include "game/assets/resource_manager.h"
#include "game/audio/simple_audio_manager.h"

namespace battle {

namespace {

constexpr float fieldEdge = 18, screenEdge = 5.68f;  // the outermost fighter, and what hangs on the screen
constexpr float widestPan = 1.0f / 3;

}  // namespace

void AudioEnablePlayer::OnEnable() {
    if (m_AssetBundleName.empty()) return;
    OnPlay({{this, [this](Audio* audio) {
        m_Audio = audio;
        const float edge = object().GetInParents<Canvas>() ? screenEdge : fieldEdge;
        audio->SetPan(std::clamp(object().WorldPosition().x / edge, -1.0f, 1.0f) * widestPan);
    }}});
}

void AudioEnablePlayer::OnDisable() {
    if (m_Audio) OnStop(*m_Audio);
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
