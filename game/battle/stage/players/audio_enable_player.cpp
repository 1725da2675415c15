#include "game/battle/stage/players/audio_enable_player.h"

#include "game/assets/resource_manager.h"
#include "game/audio/simple_audio_manager.h"

namespace battle {

void AudioEnablePlayer::OnEnable() {
    if (!m_AssetBundleName.empty()) OnPlay({{this, [this](Audio* audio) { m_Audio = audio; }}});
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
