// What becomes of an order whose answer is no, late or lost: it counts once or not at all, and the screen then shows what
// is true.
#include "game/api/endpoints/friends.h"
#include "game/api/endpoints/home.h"
#include "game/api/endpoints/scenarios.h"
#include "game/api/endpoints/shop.h"
#include "game/parts/hand_over.h"
#include "server/played/played_fixture.h"

namespace {

constexpr int minato = 2, friendly = 900002;

struct Order {
    std::string scene;
    std::string_view path;
    std::vector<const char*> taps;  // the last one sends it
    const char* place;              // where the screen tells of it
    std::function<int64_t(const Player&)> effect;
};

const Order orders[] = {
    {"Quest",
     APIQuestSkip::Path,
     {"Quest1/Marker/Button", "Panel/Buttons/Skip", "DialogFrame/Buttons/Start"},
     "Canvas/AllStars",
     [](const Player& player) { return player.exp; }},
    {"Quest",
     APIItemUse::Path,
     {"Quest2/Marker/Button", "Panel/Buttons/Start", "DialogFrame/Buttons/Start", "Buttons/Use"},
     "Canvas/AllStars",
     [](const Player& player) { return player.CountOf(201); }},
    {"Mission",
     APIMissionReward::Path,
     {"Mission1-1/Get", "Buttons/Get"},
     "Canvas/All",
     [](const Player& player) { return player.missions.size(); }},
    {"Mission",
     APIMissionReward::Path,
     {"Canvas/All", "Buttons/OK"},
     "Panel/List",
     [](const Player& player) { return player.missions.size(); }},
    {"Present",
     APIPresentGet::Path,
     {"Present3/Get", "Buttons/Get"},
     "Panel/List",
     [](const Player& player) { return player.free_currency; }},
    {"Present",
     APIPresentGet::Path,
     {"Canvas/All", "Buttons/OK"},
     "Panel/List",
     [](const Player& player) { return player.free_currency; }},
    {"Friend",
     APIFriendCheer::Path,
     {"Player900002/Cheer", "Buttons/OK"},
     "Canvas",
     [](const Player& player) { return player.charge_ap; }},
    {"Friend",
     APIFriendCheer::Path,
     {"CheerAll/Button", "Buttons/OK"},
     "Canvas",
     [](const Player& player) { return player.charge_ap; }},
    {"Friend",
     APIFriendGetAp::Path,
     {"Collect/Button"},
     "Canvas",
     [](const Player& player) { return player.charge_ap; }},
    {"Friend",
     APIFriendDelete::Path,
     {"Player900002/Release", "Buttons/OK"},
     "Canvas",
     [](const Player& player) { return player.FriendCount(); }},
    {"OtherProfile",
     APIFriendCheer::Path,
     {"StateBase/Cheer", "Buttons/OK"},
     "StateBase",
     [](const Player& player) { return player.charge_ap; }},
    {"OtherProfile",
     APIFriendDelete::Path,
     {"StateBase/Release", "Buttons/OK"},
     "StateBase",
     [](const Player& player) { return player.FriendCount(); }},
    {"Communication",
     APICommunication::Path,
     {"Menu/Give/Button", "CountSlider/Plus", "Buttons/Use"},
     "NameBase/Bond",
     [](const Player& player) { return player.BondWith(minato); }},
};

class OrdersTest : public PlayedTest {
  protected:
    // What can be read there, and which buttons can be pressed.
    std::string Look(const Order& order) {
        std::string all = stage().TextOf(order.place) + "\n" + stage().TextOf("Header/ApNow") + "\n";
        for (const Button* button : stage().Find(order.place).GetAllInChildren<Button>())
            all += button->interactable ? '+' : '-';
        return all;
    }
    void Open(const Order& order) {
        Enter("Home");
        Enter(order.scene);
    }
    void Press(const char* button) {
        game->Tap(button);
        Settle();
    }
};

TEST_F(OrdersTest, CountOnceOrNotAtAllAndTheScreenShowsWhatIsTrue) {
    enum Trouble { Late, Refused, LostOnce, LostTwice };
    Clear(2);
    SetAp(3);
    Account().charge_ap = 2;
    Account().Did(Deed::QuestClear, DateTime::Now());
    const Player before = Account();
    HandOver::_selectCharaId = minato;
    HandOver::_selectedUserId = friendly;
    for (const Order& order : orders) {
        int64_t once = 0;
        for (const Trouble trouble : {Late, Refused, LostOnce, LostTwice}) {
            SCOPED_TRACE(fmt::format("{} {} {}", order.scene, order.taps.front(), int(trouble)));
            Account() = before;
            Open(order);
            trouble == Late      ? Delay(order.path)
            : trouble == Refused ? Refuse(order.path)
                                 : LoseReplies(order.path);
            for (const char* button : order.taps) game->Tap(button);
            Settle();
            if (trouble == LostTwice) Press("Buttons/OK");
            Mend();
            if (trouble == Refused || trouble == LostOnce) Press("Buttons/OK");
            if (trouble == LostTwice) Press("Buttons/Cancel");

            const int64_t effect = order.effect(Account()) - order.effect(before);
            if (trouble == Late) once = effect;
            EXPECT_NE(once, 0);
            EXPECT_EQ(effect, trouble == Refused ? 0 : once);
            DialogManager::Instance()->RemoveAllDialogs();
            const std::string shown = Look(order);
            Open(order);
            EXPECT_EQ(shown, Look(order));
        }
    }
}

}  // namespace
