#include "server/quest_fixture.h"
TEST_F(QuestTest, Look) {
    Log::enabled = true;
    Log::sink = [](Log::Level l, std::string_view s) { if (l != Log::Level::Info) fmt::print("{}\n", s); };
    Clear(1); Clear(2, 2);
    Enter("Quest");
    game->Pass(1);
    stage().SavePng("/tmp/map/a.png");
    game->Tap("Quest2/Marker/Button");
    Settle();
    stage().SavePng("/tmp/map/b.png");
    game->Tap("Panel/Buttons/Close");
    Clear(9);
    Enter("Preparation");
    stage().SavePng("/tmp/map/e.png");
    Enter("Quest");
    game->Pass(1);
    stage().SavePng("/tmp/map/c.png");
    game->Tap("Canvas/Previous"); Settle();
    game->Tap("Canvas/Chapter");
    stage().SavePng("/tmp/map/d.png");
}
