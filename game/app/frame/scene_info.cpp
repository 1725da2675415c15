#include "game/app/frame/scene_info.h"

#include <algorithm>
#include <iterator>

namespace {

using S = SceneInfo;

// "Title" ships with the app; the others come from the resource server.
constexpr SceneInfo scenes[] = {
    {.name = "Title", .frame = S::None, .music = S::Own, .hasPlayer = false, .mayReload = true},
    {.name = "Home", .frame = S::Home},
    {.name = "Quest", .music = S::Map},
    {.name = "Event", .music = S::Map},
    {.name = "MultiLobby", .music = S::Map, .sparks = false},
    {.name = "MultiRoom", .frame = S::Locked, .music = S::Map, .sparks = false, .leadsBack = false},
    {.name = "BattleSetup", .frame = S::None, .music = S::Map, .leadsBack = false},
    {.name = "Battle", .frame = S::None, .music = S::Own, .leadsBack = false},
    {.name = "Result", .frame = S::None, .music = S::Own, .sparks = false, .leadsBack = false},
    {.name = "Adv", .frame = S::None, .music = S::Silent, .sparks = false, .mayReload = true},
    {.name = "Gacha", .mayReload = true},
    {"Album"},
    {"AlbumCardDetail"},
    {"CardDetail"},
    {"CardEvolution"},
    {"CardLimitBreakthrough"},
    {"CardList"},
    {"CardSelect"},
    {"CardSetting"},
    {"CardStrengthen"},
    {"Communication"},
    {"Deck"},
    {"Driver"},
    {"Friend"},
    {"Item"},
    {"Mission"},
    {.name = "OtherProfile", .showsOneOfMany = true},
    {"Preparation"},
    {"Present"},
    {"Profile"},
    {"Shop"},
    {"Story"},
    {"SupportFormation"},
    {.name = "DataLinkage", .frame = S::None, .music = S::Own, .sparks = false, .hasPlayer = false},
    {.name = "Maintenance", .frame = S::None, .music = S::Own, .hasPlayer = false, .leadsBack = false},
    {.name = "PresentSelect", .frame = S::None, .sparks = false},
    {.name = "SelectTime", .frame = S::None, .sparks = false},
    {.name = "TutorialAfterLoad", .frame = S::None, .music = S::Opening, .sparks = false},
};

}  // namespace

const SceneInfo* SceneInfo::Find(std::string_view name) {
    const auto found = std::ranges::find(scenes, name, &SceneInfo::name);
    return found == std::end(scenes) ? nullptr : found;
}
