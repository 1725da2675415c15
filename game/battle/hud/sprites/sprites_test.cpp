#include "game/battle/hud/battle_setup_load_gauge.h"
#include "game/battle/hud/hud_fixture.h"
#include "game/battle/hud/sprites/battle_ui_anime.h"

namespace battle {
namespace {

using testing::ElementsAre;

using HudSpritesTest = HudTest;

TEST_F(HudSpritesTest, ImagesTakeTheirPicturesWhenTheyAreMade) {
    Member(4).m_TextureID = 5;
    stage.Load(R"({ "name": "Row", "children": [
        { "size": [9, 9], "Image": {}, "GetCharacterSprites": { "m_SpriteType": "SubCharacterSprite", "m_SpriteIndex": 1 } },
        { "size": [9, 9], "Image": {}, "GetCharacterSprites": { "m_SpriteType": "SortieSprite", "m_SpriteIndex": 3 } },
        { "size": [9, 9], "Image": {}, "GetCharacterSprites": { "m_SpriteType": "SortieAttribute" } },
        { "size": [9, 9], "Image": {}, "GetSpriteFromResource": { "m_SpritePath": "Battle/Sprites/1120_btn_menu" } },
        { "GetSpriteFromResource": {} } ] })");
    EXPECT_THAT(Pictures("Row"), ElementsAre("1120_footer_sub_ch_05", "1120_btn_menu"));
}

TEST_F(HudSpritesTest, LayersSlideToTheMiddleOfTheWorld) {
    stage.Load(
        R"({ "name": "Screen", "pos": [0, 40], "BattleUIAnime": { "m_BackUI": "Back", "m_FrontUI": "Front" },
        "children": [{ "name": "Back", "pos": [7, 500] }, { "name": "Front", "pos": [0, -1136] }] })");
    stage.Get<BattleUIAnime>("Screen").StartAnimation();
    stage.Run(0.6);
    EXPECT_NEAR(stage.Find("Back").Position().x, 7, 0.01);
    EXPECT_NEAR(stage.Find("Back").WorldPosition().y, 0, 0.001);
    EXPECT_NEAR(stage.Find("Front").WorldPosition().y, 0, 0.001);
}

TEST_F(HudSpritesTest, TheLoadGaugeFollowsUntilItIsFullAndThenFadesItsMaskIn) {
    BattleSetupLoadGauge::setLoadGauge(0.4f);
    stage.Load(R"({ "name": "Gauge", "Image": {}, "BattleSetupLoadGauge": { "_gauge": "/", "_mask": "Mask" },
        "children": [{ "name": "Mask", "Image": {} }] })");
    for (const auto& [told, fill, mask] : {std::tuple{0.4f, 0.4f, 0.f}, {1, 1, 1}, {0, 1, 1}}) {
        BattleSetupLoadGauge::setLoadGauge(told);
        stage.Run(1.3);
        EXPECT_EQ(Fill("Gauge"), fill);
        EXPECT_EQ(stage.Get<Image>("Mask").color.a, mask);
    }
}

}  // namespace
}  // namespace battle
