// Names and loads what screens show and play. A screen knows the kind and the name of a thing, never its bundle:
//
//     ResourceManager::LoadAssetAsync<SpritePtr>(ResourceManager::GetResourcePath(ResourceManager::Home),
//                                                "home_0001_01", {this, [this](SpritePtr picture) { ... }});
//
// For a picture that only goes into an image, RemotePicture does the rest. The small frames and marks of cards ship
// with the app and are there at once.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/draw/sprite.h"
#include "engine/scene/callback.h"

class SoundClip;

struct ResourceManager {
    enum ResourceType {
        Unknown = -1,
        Card,
        Home,
        Icon,
        List,
        CardNamePlate,
        CharaName,
        ItemIcon,
        ShopIcon,
        EventBanner,
        BattleVoice,
        EvolutionWeapon,
        CharacterIcon,
        CharacterStand,
        CharacterStandName,
        Cutin,
        CutinText,
        Profile,
        MultiQuestBanner,
        MultiQuestEnemyStand,
        MultiQuestTitle,
        MultiQuestLobbyBanner,
        BossSize,
        EnemyIcon,
        Voice,
        AdvBody,
        AdvFace,
        AdvEnemy,
        AdvScenario,
        AdvBg,
        SE,
        BGM,
        EventQuestBanner,
        EventQuestStand,
        EventQuestTitle,
        GachaBanner,
        EquipName,
        EquipThumb,
        Exchange,
        ExchangeIcon,
        EventItemIcon,
        AbilityAura,
    };
    enum IncludeResourceType {
        TovCardFrame,
        SceneCardFrame,
        TovCardEvogauge,
        TovCardAttribute,
        ThumbTovCardFrame,
        ThumbSceneCardFrame,
        ThumbTovCardEvogauge,
        ThumbTovCardAttribute,
    };
    enum SchemeType { UnknownScheme = -1, Resources, Bundle };

    // The folder of a kind, to which the asset's name is added. Some kinds have one for each id.
    static std::string GetResourcePath(ResourceType resType, int p1 = 0, int p2 = 0);

    // `T` is SpritePtr or std::shared_ptr<SoundClip>. The callback may run before this returns. When there is nothing
    // to be had, `onFailed` runs; without one, a sound's callback gets none and a picture's never runs.
    template <class T>
    static void LoadAssetAsync(const std::string& bundleName, const std::string& assetname, Callback<T> cb,
                               Callback<> onFailed = {});
    static void LoadTextAssetAsync(const std::string& bundleName, const std::string& assetname,
                                   Callback<std::string> cb);

    // From the app package; none when there is no such picture.
    static SpritePtr LoadAsset(std::string_view path);
    static std::string IncludedPicture(IncludeResourceType type, int number);  // its path
    static SpritePtr LoadIncludedResource(IncludeResourceType type, int number);

    static SchemeType SplitPath(std::string_view path, std::string& host, std::string& file);
};

template <>
void ResourceManager::LoadAssetAsync(const std::string&, const std::string&, Callback<SpritePtr>, Callback<>);
template <>
void ResourceManager::LoadAssetAsync(const std::string&, const std::string&,
                                     Callback<std::shared_ptr<SoundClip>>, Callback<>);
