#include "game/battle/stage/battle_scene_setting.h"

#include <algorithm>

namespace battle {

namespace {

bool IsAbsurd(int slot) {
    constexpr int lastSlot = 999;
    return slot < -lastSlot || slot > lastSlot;
}

template <class Setting>
Setting& AddTo(std::vector<Setting>& list, std::string& nodeName) {
    list.emplace_back().nodeName = std::move(nodeName);
    return list.back();
}

}  // namespace

std::optional<BattleSceneSetting> BattleSceneSetting::LoadJson(std::string_view text) {
    BattleSceneSetting setting;
    return setting.MergeJson(text) ? std::optional(std::move(setting)) : std::nullopt;
}

Outcome BattleSceneSetting::MergeJson(std::string_view text) {
    if (Outcome read = ReadJson(text, *this); !read) return read;
    const std::string error = Prepare();
    return error.empty() ? Outcome() : Outcome::Failed(error);
}

std::string BattleSceneSetting::Prepare() const {
    if (std::ranges::any_of(chars, IsAbsurd, &CharacterSetting::charId) ||
        std::ranges::any_of(damages, IsAbsurd, &DamageSetting::chIndex))
        return "a slot is a number of three digits at most";
    return {};
}

void BattleSceneSetting::AddCamera(std::string nodeName, float fov, float near, float far) {
    CameraSetting& camera = AddTo(cameras, nodeName);
    camera.fov = fov;
    camera.near = near;
    camera.far = far;
}

void BattleSceneSetting::AddLight(std::string nodeName, int lightType, LightColor color, float intensity,
                                  float innerAngle, float outerAngle) {
    LightSetting& light = AddTo(lights, nodeName);
    light.lightType = lightType;
    light.color = color;
    light.intensity = intensity;
    light.innerAngle = innerAngle;
    light.outerAngle = outerAngle;
}

void BattleSceneSetting::AddEffect(std::string nodeName, std::string effectName) {
    AddTo(effects, nodeName).effectName = std::move(effectName);
}

void BattleSceneSetting::AddCharacter(std::string nodeName, int charId) {
    AddTo(chars, nodeName).charId = charId;
}

void BattleSceneSetting::AddSoundEffect(std::string nodeName, std::string soundName) {
    AddTo(soundEffects, nodeName).soundName = std::move(soundName);
}

void BattleSceneSetting::AddVoice(std::string nodeName, std::string soundName) {
    AddTo(voices, nodeName).soundName = std::move(soundName);
}

void BattleSceneSetting::AddSprite(std::string nodeName, std::string sprite) {
    AddTo(sprites, nodeName).spriteName = std::move(sprite);
}

void BattleSceneSetting::AddCutin(std::string nodeName, std::string sprite) {
    AddTo(cutins, nodeName).spriteName = std::move(sprite);
}

void BattleSceneSetting::AddDamage(std::string nodeName, int chIndex) {
    AddTo(damages, nodeName).chIndex = chIndex;
}

void BattleSceneSetting::AddAnimeLocator(std::string nodeName, int anime) {
    AddTo(animes, nodeName).anime = anime;
}

void BattleSceneSetting::AddAnimeNextLocator(std::string nodeName) {
    AddTo(animenexts, nodeName).anime = AnimeLocatorSetting::Next;
}

void BattleSceneSetting::AddAnimeBreakLocator(std::string nodeName) {
    AddTo(animebreaks, nodeName).anime = AnimeLocatorSetting::Break;
}

void BattleSceneSetting::AddSkinMeshRootBone(std::string nodeName, std::string rootPath,
                                             std::vector<std::string> bones) {
    SkinMeshRootBoneSetting& skin = AddTo(skinbones, nodeName);
    skin.rootPath = std::move(rootPath);
    skin.bones = std::move(bones);
}

}  // namespace battle
