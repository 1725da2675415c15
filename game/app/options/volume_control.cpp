#include "game/app/options/volume_control.h"

#include "game/audio/simple_audio_manager.h"

namespace {

struct ChannelVolume {
    Preference<int>& rank;
    void (SimpleAudioManager::*setVolume)(float);
};
const ChannelVolume channels[] = {
    {PlayerPrefsData::BgmRank, &SimpleAudioManager::SetBgmVolume},
    {PlayerPrefsData::SeRank, &SimpleAudioManager::SetSeVolume},
    {PlayerPrefsData::VoiceRank, &SimpleAudioManager::SetVoiceVolume},
};

}  // namespace

void VolumeControl::Awake() { volumeButtonClick(channels[static_cast<int>(channel)].rank); }

void VolumeControl::volumeButtonClick(int volumeRank) {
    const int rank = std::clamp(volumeRank, 0, MAX_VOLUME_RANK);
    const ChannelVolume& stored = channels[static_cast<int>(channel)];
    (SimpleAudioManager::Instance()->*stored.setVolume)(static_cast<float>(rank) / MAX_VOLUME_RANK);
    if (stored.rank != rank) stored.rank = rank;

    _vol->text = std::to_string(rank);
    _onLabel->SetActive(rank > 0);
    _offLabel->SetActive(rank == 0);
    for (size_t i = 0; i < _levels.size(); i++)
        _levels[i]->sprite = static_cast<int>(i) < rank ? _volFullList[i] : _volNullList[i];
}
