// The names of the game's scenes. "Title" ships with the app; the others come from the resource server.
#pragma once

#include <algorithm>
#include <string_view>

struct SceneName {
    static constexpr std::string_view names[] = {
        "Title",
        "Home",
        "SelectTime",
        "BattleSetup",
        "Battle",
        "CardLimitBreakthrough",
        "Communication",
        "Profile",
        "Quest",
        "Event",
        "Driver",
        "CardSelect",
        "CardStrengthen",
        "CardEvolution",
        "CardList",
        "CardSetting",
        "CardDetail",
        "Album",
        "Gacha",
        "Mission",
        "Present",
        "Story",
        "Friend",
        "Item",
        "Shop",
        "Preparation",
        "Adv",
        "Result",
        "OtherProfile",
        "AlbumCardDetail",
        "DataLinkage",
        "MultiLobby",
        "MultiRoom",
        "Maintenance",
        "PresentSelect",
        "TutorialAfterLoad",
        "Deck",
        "SupportFormation",
    };
    static bool IsKnown(std::string_view name) { return std::ranges::find(names, name) != std::end(names); }
};
