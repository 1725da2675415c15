// In which scenes the common frame shows what.
#pragma once

#include <algorithm>
#include <string_view>

struct CommonReadOnlyCollection {
    // Scenes with the whole frame; "Home" has all but the back button. The others show none of it.
    static constexpr std::string_view FRAME_SCENE_NAME_LIST[] = {
        "Quest",
        "Event",
        "Driver",
        "Deck",
        "CardSelect",
        "CardStrengthen",
        "CardEvolution",
        "CardList",
        "CardSetting",
        "CardLimitBreakthrough",
        "CardDetail",
        "Album",
        "Gacha",
        "Mission",
        "Present",
        "Story",
        "Friend",
        "Profile",
        "SupportFormation",
        "Item",
        "Shop",
        "Preparation",
        "OtherProfile",
        "Communication",
        "AlbumCardDetail",
        "MultiLobby",
        "MultiRoom",
    };

    static bool HasBackButton(std::string_view scene) {
        return std::ranges::find(FRAME_SCENE_NAME_LIST, scene) != std::end(FRAME_SCENE_NAME_LIST);
    }
    static bool HasFrame(std::string_view scene) { return scene == "Home" || HasBackButton(scene); }
    // In a room, the player leaves only by the room's own way.
    static bool MayNavigate(std::string_view scene) { return scene != "MultiRoom"; }
};
