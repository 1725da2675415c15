#include "game/battle/unopened/battle_scene_setting_writer.h"

namespace battle {

namespace {

template <class Setting>
Setting& AddTo(std::vector<Setting>& list, std::string& nodeName) {
    list.emplace_back().nodeName = std::move(nodeName);
    return list.back();
}

}  // namespace

std::optional<BattleSceneSettingWriter> BattleSceneSettingWriter::LoadJson(std::string_view text) {
    BattleSceneSettingWriter setting;
    return setting.MergeJson(text) ? std::optional(std::move(setting)) : std::nullopt;
}

Outcome BattleSceneSettingWriter::MergeJson(std::string_view text) {
    if (Outcome read = ReadJson<BattleSceneSetting>(text, *this); !read) return read;
    const std::string error = Prepare();
    return error.empty() ? Outcome() : Outcome::Failed(error);
}

void BattleSceneSettingWriter::AddCamera(std::string nodeName, float fov, float near, float far) {
    CameraSetting& camera = AddTo(cameras, nodeName);
    camera.fov = fov;
    camera.near = near;
    camera.far = far;
}

void BattleSceneSettingWriter::AddLight(std::string nodeName, int lightType, LightColor color,
                                        float intensity, float innerAngle, float outerAngle) {
    LightSetting& light = AddTo(lights, nodeName);
    light.lightType = lightType;
    light.color = color;
    light.intensity = intensity;
    light.innerAngle = innerAngle;
    light.outerAngle = outerAngle;
}

void BattleSceneSettingWriter::AddEffect(std::string nodeName, std::string effectName) {
    AddTo(effects, nodeName).effectName = std::move(effectName);
}

void BattleSceneSettingWriter::AddCharacter(std::string nodeName, int charId) {
    AddTo(chars, nodeName).charId = charId;
}

void BattleSceneSettingWriter::AddSoundEffect(std::string nodeName, std::string soundName) {
    AddTo(soundEffects, nodeName).soundName = std::move(soundName);
}

void BattleSceneSettingWriter::AddVoice(std::string nodeName, std::string soundName) {
    AddTo(voices, nodeName).soundName = std::move(soundName);
}

void BattleSceneSettingWriter::AddSprite(std::string nodeName, std::string sprite) {
    AddTo(sprites, nodeName).spriteName = std::move(sprite);
}

void BattleSceneSettingWriter::AddCutin(std::string nodeName, std::string sprite) {
    AddTo(cutins, nodeName).spriteName = std::move(sprite);
}

void BattleSceneSettingWriter::AddDamage(std::string nodeName, int chIndex) {
    AddTo(damages, nodeName).chIndex = chIndex;
}

void BattleSceneSettingWriter::AddAnimeLocator(std::string nodeName, int anime) {
    AddTo(animes, nodeName).anime = anime;
}

void BattleSceneSettingWriter::AddAnimeNextLocator(std::string nodeName) {
    constexpr int next = -1;
    AddTo(animenexts, nodeName).anime = next;
}

void BattleSceneSettingWriter::AddAnimeBreakLocator(std::string nodeName) {
    constexpr int stop = -2;
    AddTo(animebreaks, nodeName).anime = stop;
}

void BattleSceneSettingWriter::AddSkinMeshRootBone(std::string nodeName, std::string rootPath,
                                                   std::vector<std::string> bones) {
    SkinMeshRootBoneSetting& skin = AddTo(skinbones, nodeName);
    skin.rootPath = std::move(rootPath);
    skin.bones = std::move(bones);
}

}  // namespace battle
