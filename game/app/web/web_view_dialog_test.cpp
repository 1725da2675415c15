#include "game/app/web/web_view_dialog.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/net/test_server.h"
#include "engine/ui/canvas.h"
#include "engine/ui/stage.h"
#include "game/app/web/web_view_control.h"
#include "game/data/game_settings.h"
#include "game/data/player_prefs_data.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class ServerPages : public testing::Test {
  protected:
    ServerPages() {
        GameSettings::HostUrls[GameSettings::_connectTarget] = server.Url();
        Log::sink = [](Log::Level, std::string_view) {};  // there are no sounds here
    }
    ~ServerPages() override { Log::sink = nullptr; }

    void RunUntilSeen(const std::string& path) {
        for (int i = 0; i < 500 && !stage.IsVisible(path); i++) {
            Http::Work(0.01);
            stage.Step();
        }
        ASSERT_TRUE(stage.IsVisible(path));
    }

    TestServer::Answer answer{.body = "<p>空便、開通しました", .headers = {{"Content-Type", "text/html"}}};
    TestServer server{[this](const TestServer::Request&) { return answer; }};
    Stage stage;
};

TEST_F(ServerPages, OpenOverTheScreenAndClose) {
    WebViewDialog::Create(GameSettings::WEBVIEW_GACHA_DETAIL, {{"gacha_id", "12"}, {"count", "10"}});
    RunUntilSeen("Page/Content");
    EXPECT_EQ(stage.TextOf("Page/Content"), "空便、開通しました");
    EXPECT_EQ(stage.PlaceOf("Page"), (Box{{-568, -320}, {1136, 586}}));
    const TestServer::Request request = server.Requests().at(0);
    EXPECT_EQ(request.path, "/webview/gacha");
    EXPECT_EQ(
        request.headers.at("device_type") + request.headers.at("gacha_id") + request.headers.at("count"),
        "21210");

    stage.Tap("CloseButton");
    stage.Step();
    EXPECT_FALSE(stage.IsVisible("WebViewDialog"));
}

TEST_F(ServerPages, CanBeClosedWhenTheyDoNotCome) {
    answer = {.status = 500};
    WebViewDialog::Create(GameSettings::WEBVIEW_RULE);
    RunUntilSeen("Page/Content");
    EXPECT_THAT(stage.TextOf("Page/Content"), HasSubstr("ページを表示できませんでした"));
    stage.Tap("CloseButton");
    stage.Step();
    EXPECT_FALSE(stage.IsVisible("WebViewDialog"));
}

TEST(WebViewDialogTest, FitsEveryScreen) {
    const struct {
        Vec2 screen;
        float width, height;  // of the page, in pixels
    } cases[] = {{{2000, 1000}, 1775, 915.6f}, {{1024, 768}, 1024, 528.2f}, {{2436, 1125}, 1879.4f, 973.5f}};
    for (const auto& c : cases) {
        Stage stage(c.screen);
        WebViewDialog* dialog = WebViewDialog::Create("");
        stage.Step();
        const Object& page = dialog->_webView->object();
        const Vec2 size =
            Canvas::ToScreen(page, page.Bounds().Max()) - Canvas::ToScreen(page, page.Bounds().min);
        EXPECT_NEAR(size.x, c.width, 1) << c.screen.x;
        EXPECT_NEAR(size.y, c.height, 1) << c.screen.x;
    }
}

TEST(PageMessages, AreReadAsKeysAndValues) {
    using Pair = std::pair<std::string, std::string>;
    const auto read = WebViewManager::receivedMessageAnalysis;
    EXPECT_THAT(read("velk://open_webview#http%3A%2F%2Fhost%2F%3Fid%3D42#popup_close"),
                ElementsAre(Pair{"open_webview", "http://host/?id=42"}, Pair{"popup_close", ""}));
    EXPECT_THAT(read("velk://header_title#a+b%20c"), ElementsAre(Pair{"header_title", "a b c"}));
    EXPECT_THAT(read("popup_close"), IsEmpty());
}

TEST_F(ServerPages, SteerTheFullScreenView) {
    PlayerPrefsData::DeleteUserData();
    WebViewControl::Create(server.Url("/list"));
    RunUntilSeen("WebView/Content");

    // What a link of the page sends.
    answer.body = "<p>くわしいお知らせ";
    const std::string address = PercentEncode(server.Url("/news?id=42"));
    stage.Get<WebView>("WebView").onMessage("velk://open_webview#" + address);
    for (int i = 0; i < 500 && stage.TextOf("WebView/Content") != "くわしいお知らせ"; i++) {
        Http::Work(0.01);
        stage.Step();
    }
    EXPECT_EQ(stage.TextOf("WebView/Content"), "くわしいお知らせ");
    EXPECT_THAT(PlayerPrefsData::getReadInformationId(), testing::Contains("42"));

    stage.Get<WebView>("WebView").onMessage("velk://popup_close");
    stage.Step();
    EXPECT_FALSE(stage.IsVisible("WebView"));
    stage.Tap("BackButton");
    stage.Step();
    EXPECT_FALSE(stage.IsVisible("WebViewCanvas"));
}

TEST_F(ServerPages, FillTheRectangleThatWasAskedFor) {
    WebViewManager manager;
    manager.setCanvas(stage.Load(R"({ "name": "Screen", "size": [1136, 640] })"));
    manager.setMargin({.top = 149});
    manager.setDrawRect({68, 20}, {400, 200});
    manager.OpenWebView(server.Url("/list"));
    RunUntilSeen("WebView/Content");
    EXPECT_EQ(stage.PlaceOf("WebView"), (Box{{-500, 100}, {400, 200}}));
}

}  // namespace
