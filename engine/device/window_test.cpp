#include "engine/device/window.h"

#include <SDL.h>
#include <gmock/gmock.h>

namespace {

using Kind = InputEvent::Kind;

class WindowInput : public testing::Test {
  protected:
    void SetUp() override {
        std::string error;
        window_ = Window::Open({.width = 200, .height = 100, .offscreen = true}, error);
        if (!window_) GTEST_SKIP() << "no graphics here: " << error;
        window_->TakeEvents();
    }
    std::unique_ptr<Window> window_;
};

TEST_F(WindowInput, FingersAreNumberedAndYGoesUp) {
    const auto touch = [](Uint32 type, SDL_FingerID finger, float x, float y) {
        SDL_Event event{};
        event.tfinger = {.type = type, .fingerId = finger, .x = x, .y = y};
        SDL_PushEvent(&event);
    };
    touch(SDL_FINGERDOWN, 700, 0.5f, 0.1f);
    touch(SDL_FINGERDOWN, 900, 0.25f, 1);
    touch(SDL_FINGERUP, 700, 0.5f, 0.1f);
    touch(SDL_FINGERDOWN, 901, 0, 0);
    touch(SDL_FINGERMOTION, 900, 1, 1);
    const std::vector<InputEvent> events = window_->TakeEvents();
    ASSERT_EQ(events.size(), 5u);
    EXPECT_EQ(events[0].kind, Kind::Down);
    EXPECT_NEAR(events[0].position.x, 100, 0.01);
    EXPECT_NEAR(events[0].position.y, 90, 0.01);
    const int fingers[] = {0, 1, 0, 0, 1};
    for (int i = 0; i < 5; i++) EXPECT_EQ(events[i].finger, fingers[i]) << i;
}

TEST_F(WindowInput, TypesText) {
    SDL_Event event{};
    event.type = SDL_TEXTEDITING;
    strcpy(event.edit.text, "にほ");
    SDL_PushEvent(&event);
    event = {};
    event.type = SDL_TEXTINPUT;
    strcpy(event.text.text, "日本");
    SDL_PushEvent(&event);
    event = {};
    event.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDLK_v, .mod = KMOD_LCTRL}};
    SDL_PushEvent(&event);
    const std::vector<InputEvent> events = window_->TakeEvents();
    ASSERT_EQ(events.size(), 3u);
    EXPECT_EQ(events[0].kind, Kind::Composing);
    EXPECT_EQ(events[0].text, "にほ");
    EXPECT_EQ(events[1].kind, Kind::Text);
    EXPECT_EQ(events[1].text, "日本");
    EXPECT_EQ(events[2].key, Key::Paste);
}

// The screen that this driver stands for measures 1024 x 768.
TEST(WindowSize, FitsOnASmallScreen) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    std::string error;
    const auto window = Window::Open({.width = 2048, .height = 1000}, error);
    unsetenv("SDL_VIDEODRIVER");
    if (!window) GTEST_SKIP() << "no graphics here: " << error;
    EXPECT_EQ(window->PixelSize().x, 1024);
    EXPECT_EQ(window->PixelSize().y, 500);
}

}  // namespace
