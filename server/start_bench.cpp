// What a player waits for: the first picture of the engine with one small template (start) and of the whole client
// (title), and the way from a tap on start to a home screen that answers, with everything on the device (home).
#include <benchmark/benchmark.h>

#include "engine/base/log.h"
#include "engine/device/window.h"
#include "engine/net/http.h"
#include "engine/net/server_process.h"
#include "engine/scene/template.h"
#include "engine/ui/content.h"
#include "engine/ui/display.h"
#include "game/app/scenes/transition_manager.h"
#include "game/app/visitor.h"
#include "server/local_game.h"

namespace {

void ShowFirstPicture(benchmark::State& state, const std::function<Outcome()>& load) {
    const TemporaryFolder device;
    setenv("VELK_DATA_FOLDER", device.Path().c_str(), 1);
    Log::enabled = false;
    for (auto _ : state) {
        std::string error;
        const auto window = Window::Open({.offscreen = true}, error);
        if (!window) return state.SkipWithError(error.c_str());
        Game game;
        Display display(game, *window);
        if (const Outcome loaded = load(); !loaded) return state.SkipWithError(loaded.error.c_str());
        game.Step(0);
        window->ReadPixels();
    }
}

void Start(benchmark::State& state) {
    ShowFirstPicture(state, [] {
        FindContentInSources();
        return Templates::Create("Common/Prefabs/Connect/LoadingCanvas") ? Outcome()
                                                                         : Outcome::Failed("no template");
    });
}

void Title(benchmark::State& state) {
    ShowFirstPicture(state, [] { return StartClient("build/package"); });
}

bool Answers(Visitor& visitor, std::string_view button) {
    try {
        visitor.stage.Press(button);
        return true;
    } catch (const StageError&) {
        return false;
    }
}

void Home(benchmark::State& state) {
    LocalGame server;
    Visitor visitor;
    try {
        if (const Outcome started = server.Start(); !started) throw StageError(started.error);
        Log::enabled = false;
        visitor.Tap("Main/Start");
        for (int dialogs = 0; dialogs < 2; dialogs++) visitor.Tap("Buttons/OK");  // around the download
        visitor.TapThrough("LoginCanvas/Panel", "Quest/Button");
        visitor.Pass(2);
        TransitionManager::Instance()->LoadSceneEffect("Title");
        visitor.WaitFor("Main/Start");
        visitor.Pass(2);

        double waiting = 0;
        for (auto _ : state) {
            const Stopwatch watch;
            visitor.stage.Tap("Main/Start");
            for (Stopwatch frame; !Answers(visitor, "Quest/Button"); frame = {}) {
                const bool isWaiting = Http::IsAnyUnderWay();
                visitor.stage.game.Rest(1.0 / 30 - frame.Seconds());
                visitor.stage.Step(1.0 / 30);
                if (isWaiting) waiting += frame.Seconds();
            }
            state.SetIterationTime(watch.Seconds());
        }
        state.counters["waiting_for_server"] = waiting;
    } catch (const StageError& error) {
        state.SkipWithError(error.what());
    }
}

BENCHMARK(Start)->Name("start")->Iterations(1)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(Title)->Name("title")->Iterations(1)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(Home)->Name("home")->Iterations(1)->Unit(benchmark::kSecond)->UseManualTime();

}  // namespace
