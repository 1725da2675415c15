// Every order of the card screens, over a line that fails.
#include "engine/base/json.h"
#include "game/api/endpoints/cards.h"
#include "game/cards/growth/growth_show.h"
#include "game/parts/card_list/card_grid.h"
#include "server/played/played_fixture.h"

namespace {

struct Order {
    const char *name, *scene;
    std::string_view path;
    std::vector<const char*> choice, confirmation;  // what the player taps
    Card::ViewType view = Card::ViewType::DEFAULT;
};

const char *plus = "Count/Plus", *ok = "Buttons/OK", *execute = "Panel/Execute";
const Order orders[] = {
    {"Sale",
     "CardList",
     APICardSale::Path,
     {"Grid/Window/Cells/3", "Grid/Window/Cells/4", "Grid/Window/Cells/5"},
     {"Selection/ConfirmSale", "Buttons/Convert"},
     Card::ViewType::SELECT_SELL},
    {"Protection",
     "CardList",
     APICardProtect::Path,
     {"Grid/Window/Cells/3", "Grid/Window/Cells/4", "Tabs/Scene", "Grid/Window/Cells/3"},
     {"Selection/ConfirmProtect"},
     Card::ViewType::SELECT_PROTECT},
    {"OneProtection", "CardDetail", APICardProtect::Path, {}, {"Canvas/Protect", ok}},
    {"Strengthening", "CardStrengthen", APICardReinforce::Path, {plus, plus, plus}, {execute, ok}},
    {"Evolution", "CardEvolution", APICardEvolution::Path, {}, {execute, ok}},
    {"LimitBreak",
     "CardLimitBreakthrough",
     APICardLimitbreak::Path,
     {"Grid/Window/Cells/1", "Grid/Window/Cells/0"},
     {execute, ok}}};

class CardOrderTest : public PlayedTest, public testing::WithParamInterface<Order> {
  protected:
    void SetUp() override {
        PlayedTest::SetUp();
        if (!game) return;
        MakeRich();
        card_ = Give(101, 5);
        before_ = Account();
        Prepare();
        Confirm();
        Rest();
        after_ = Books();
        shown_ = Screen();
        ASSERT_NE(after_, WriteJson(before_));
    }

    // With the account as it was, up to the order.
    void Prepare() {
        Account() = before_;
        Open();
        for (const char* path : GetParam().choice) game->Tap(path);
    }
    void Open() {
        cardHandOver = {};
        cardHandOver.list._currentViewType = GetParam().view;
        cardHandOver.detail = cardHandOver.strengthen = cardHandOver.evolution = cardHandOver.limitBreak =
            card_;
        Enter("Home");
        Enter(GetParam().scene);
    }
    void Confirm() {
        for (const char* path : GetParam().confirmation) game->Tap(path);
    }
    void Rest() {
        Settle();
        if (const auto* show = stage().game.Find<GrowthShow>())
            game->PlayUntil([show] { return !show->_touchMask->IsActive(); }, 1000);
    }

    std::string Books() { return WriteJson(Account()); }
    std::string Screen() { return stage().TextOf("Canvas"); }

    void ExpectDoneOnce() {
        EXPECT_EQ(Books(), after_);
        EXPECT_EQ(Screen(), shown_);
    }

    std::string after_, shown_;  // the account and the screen after one order that went well

  private:
    Card card_;
    Player before_;
};

TEST_P(CardOrderTest, ARefusalKeepsTheWholeChoice) {
    Prepare();
    const std::string chosen = Screen();
    Refuse(GetParam().path);
    Confirm();
    game->Tap(ok);
    Settle();
    EXPECT_EQ(Screen(), chosen);
    Mend();
    Confirm();
    Rest();
    ExpectDoneOnce();
}

TEST_P(CardOrderTest, ALostReplyIsAskedForAgain) {
    Prepare();
    LoseReplies(GetParam().path);
    Confirm();
    game->Tap(ok);
    Mend();
    game->Tap(ok);
    Rest();
    ExpectDoneOnce();
}

TEST_P(CardOrderTest, WithoutAnyReplyTheScreenShowsWhatHasBecomeTrue) {
    Prepare();
    LoseReplies(GetParam().path);
    Confirm();
    game->Tap(ok);
    game->Tap("Buttons/Cancel");
    Settle();
    EXPECT_EQ(Books(), after_);
    const std::string shown = Screen();
    Open();
    EXPECT_EQ(shown, Screen());
}

TEST_P(CardOrderTest, ALateReplyCounts) {
    Prepare();
    Delay(GetParam().path, 1500);
    Confirm();
    Rest();
    ExpectDoneOnce();
}

INSTANTIATE_TEST_SUITE_P(, CardOrderTest, testing::ValuesIn(orders),
                         [](const auto& info) { return info.param.name; });

}  // namespace
