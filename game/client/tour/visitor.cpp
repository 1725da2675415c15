#include "game/client/tour/visitor.h"

#include <fmt/format.h>

#include "engine/files/background_task.h"
#include "engine/net/http.h"

namespace {

constexpr double settling = 0.7;
constexpr double closing = 0.4;  // a dialog goes in less

}  // namespace

void Visitor::Pass(double seconds) {
    for (; seconds > 0; seconds -= frame) PassFrame();
}

void Visitor::PassFrame(double seconds) {
    if (Http::IsAnyUnderWay() || BackgroundTask::IsAnyUnderWay()) {
        seconds = std::min(seconds, frame);
        Http::Work(frame);
    }
    stage.Step(seconds);
}

void Visitor::WaitFor(std::string_view path, double seconds) {
    for (; !stage.IsVisible(path); seconds -= frame) {
        if (seconds <= 0) throw StageError(fmt::format("{} never came; there is: {}", path, WhatIsShown()));
        PassFrame();
    }
}

void Visitor::Tap(std::string_view path) {
    WaitFor(path);
    Pass(settling);
    for (int tries = 0;; tries++) try {
            stage.Tap(path);
            return Pass(closing);
        } catch (const StageError&) {
            if (tries == 50) throw;
            Pass(0.1);
        }
}

void Visitor::TapThrough(std::string_view show, std::string_view next) {
    WaitFor(show);
    for (int taps = 0; stage.IsVisible(show) && taps < 20; taps++) {
        try {
            stage.Tap(show);
        } catch (const StageError&) {
            // It is still coming, and covered.
        }
        Pass(settling);
    }
    WaitFor(next);
}

std::string Visitor::WhatIsShown() const {
    std::string texts;
    for (const Object* root : stage.game.Roots())
        if (stage.IsVisible(root->name))
            texts += fmt::format("\n[{}] {}", root->name, stage.TextOf(root->name));
    return texts;
}
