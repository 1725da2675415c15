// What is to be hung on the nodes of a battle model: a JSON text beside the model, which BattleCharacter applies.
// Every `nodeName` is a path below the model's top, in any letter case.
#pragma once

#include "engine/base/json.h"

namespace battle {

struct NodeSetting : Record {
    FIELDS(NodeSetting, Record, (std::string, nodeName))
};

struct CameraSetting : NodeSetting {
    FIELDS(CameraSetting, NodeSetting,
        (float, fov)  // from bottom to top, in degrees
        (float, near)
        (float, far))
};

struct LightColor : Record {
    FIELDS(LightColor, Record,
        (float, r)
        (float, g)
        (float, b)
        (float, a))
};

struct LightSetting : NodeSetting {
    FIELDS(LightSetting, NodeSetting,
        (int, lightType)  // 0 point, 1 directional, 2 spot
        (LightColor, color)
        (float, intensity)
        (float, innerAngle)
        (float, outerAngle))
};

struct VisibleAnimeKeyframe : Record {
    FIELDS(VisibleAnimeKeyframe, Record,
        (float, time)
        (bool, visible))
};

struct EffectSetting : NodeSetting {
    FIELDS(EffectSetting, NodeSetting,
        (std::string, effectName)
        (std::vector<VisibleAnimeKeyframe>, keyframes))
};

// The node gives way to a fighter: 1, 2 ... of the team, -1, -2 ... of the enemies, 0 the body of the model's own.
struct CharacterSetting : NodeSetting {
    FIELDS(CharacterSetting, NodeSetting, (int, charId))
};

struct SeSetting : NodeSetting {
    FIELDS(SeSetting, NodeSetting, (std::string, soundName))
};

struct SpriteSetting : NodeSetting {
    FIELDS(SpriteSetting, NodeSetting, (std::string, spriteName))
};

struct DamageSetting : NodeSetting {
    FIELDS(DamageSetting, NodeSetting, (int, chIndex))  // the slot whose hits show there
};

// For the tools that write settings: scenes find their locators by name.
struct AnimeLocatorSetting : NodeSetting {
    static constexpr int Next = -1, Break = -2;
    FIELDS(AnimeLocatorSetting, NodeSetting, (int, anime))
};

struct SkinMeshRootBoneSetting : NodeSetting {
    FIELDS(SkinMeshRootBoneSetting, NodeSetting,
        (std::string, rootPath)  // below the model's parent: the bone may be a neighbour's
        (std::vector<std::string>, bones))  // below the root bone; empty for that bone itself
};

struct BattleSceneSetting : Record {
    FIELDS(BattleSceneSetting, Record,
        (std::vector<CameraSetting>, cameras)
        (std::vector<LightSetting>, lights)
        (std::vector<EffectSetting>, effects)
        (std::vector<CharacterSetting>, chars)
        (std::vector<SeSetting>, soundEffects)
        (std::vector<SeSetting>, voices)
        (std::vector<SpriteSetting>, sprites)
        (std::vector<SpriteSetting>, cutins)
        (std::vector<DamageSetting>, damages)
        (std::vector<AnimeLocatorSetting>, animes)
        (std::vector<AnimeLocatorSetting>, animenexts)
        (std::vector<AnimeLocatorSetting>, animebreaks)
        (std::vector<SkinMeshRootBoneSetting>, skinbones))

    static std::optional<BattleSceneSetting> LoadJson(std::string_view text);
    Outcome MergeJson(std::string_view text);  // what the text lacks stays
    std::string SaveString() const { return WriteJson(*this, true); }
    std::string Prepare() const;  // tells what is wrong

    // For the tools that write settings.
    void AddCamera(std::string nodeName, float fov, float near, float far);
    void AddLight(std::string nodeName, int lightType, LightColor color, float intensity, float innerAngle,
                  float outerAngle);
    void AddEffect(std::string nodeName, std::string effectName);
    void AddCharacter(std::string nodeName, int charId);
    void AddSoundEffect(std::string nodeName, std::string soundName);
    void AddVoice(std::string nodeName, std::string soundName);
    void AddSprite(std::string nodeName, std::string sprite);
    void AddCutin(std::string nodeName, std::string sprite);
    void AddDamage(std::string nodeName, int chIndex);
    void AddAnimeLocator(std::string nodeName, int anime);
    void AddAnimeNextLocator(std::string nodeName);
    void AddAnimeBreakLocator(std::string nodeName);
    void AddSkinMeshRootBone(std::string nodeName, std::string rootPath, std::vector<std::string> bones);
};

}  // namespace battle
