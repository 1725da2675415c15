#include "game/parts/quick_sound.h"

#include "game/assets/resource_manager.h"
#include "game/audio/simple_audio_manager.h"

void QuickSound::Load(Component& owner, const std::string& name) {
    if (name.empty()) return;
    using Clip = SimpleAudioManager::Clip;
    ResourceManager::LoadAssetAsync<Clip>(
        ResourceManager::GetResourcePath(ResourceManager::SE), name,
        {&owner, [name](Clip clip) { SimpleAudioManager::Instance()->SetLoadedClips(name, clip); }});
}

void QuickSound::Play(const std::string& name) { SimpleAudioManager::Instance()->PlayLoadedSE(name); }
