#include "game/parts/quick_sound.h"

#include "engine/scene/game.h"
#include "game/assets/resource_manager.h"
#include "game/audio/simple_audio_manager.h"

void QuickSound::Load(Component& owner, const std::string& name) {
    if (name.empty()) return;
    using Clip = SimpleAudioManager::Clip;
    ResourceManager::LoadAssetAsync<Clip>(
        ResourceManager::GetResourcePath(ResourceManager::SE), name,
        {&owner, [name](Clip clip) { SimpleAudioManager::Instance()->SetLoadedClips(name, clip); }});
}

void QuickSound::Play(const std::string& name) {
    static std::map<std::string, int64_t> lastHeard;
    const int64_t now = Game::Current().FrameCount();
    if (std::exchange(lastHeard[name], now) != now) SimpleAudioManager::Instance()->PlayLoadedSE(name);
}
