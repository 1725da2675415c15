// How long a player waits: from the program's start to its first picture, from the tap on the title to a home screen
// that answers, and from there to the quest map, with everything downloaded before. All as the real client does it,
// against a game server of its own.
#include <benchmark/benchmark.h>

#include "engine/base/text.h"
#include "engine/device/window.h"
#include "engine/files/preferences.h"
#include "engine/files/temporary_folder.h"
#include "engine/net/server_process.h"
#include "engine/ui/canvas.h"
#include "engine/ui/display.h"
#include "engine/ui/input.h"
#include "game/api/connection_manager.h"
#include "game/api/endpoints/account.h"
#include "game/api/shell.h"
#include "game/app/scenes/transition_manager.h"
#include "game/app/title/title_control.h"
#include "game/client/client.h"
#include "game/data/game_settings.h"
#include "game/data/player_prefs_data.h"
#include "game/tutorial/scene_tutorial_manager.h"

namespace {

constexpr const char* package = "build/package";

struct Waited {
    double seconds = -1;  // below 0: something went wrong
    double forServer = 0;
    double gameSeconds = 0;  // what it would take if every frame were on time
};

// Each start of the game is a process, with nothing left over from the one before.
template <class Work>
Waited InItsOwnProcess(Work work) {
    int ends[2];
    if (pipe(ends) != 0) return {};
    const pid_t process = fork();
    if (process == 0) {
        const Waited waited = work();
        _exit(write(ends[1], &waited, sizeof waited) == sizeof waited ? 0 : 1);
    }
    close(ends[1]);
    Waited waited;
    if (read(ends[0], &waited, sizeof waited) != sizeof waited) waited = {};
    close(ends[0]);
    waitpid(process, nullptr, 0);
    return waited;
}

// A device with its game server. The pictures are those that ./play makes.
class World {
  public:
    World() {
        int ends[2];
        if (pipe(ends) != 0) return;
        server_ = fork();
        if (server_ == 0) {
            dup2(ends[1], STDOUT_FILENO);
            execl("build/release/velk-server", "velk-server", "--port", "0", "--data",
                  (folder_.Path() / "server").c_str(), nullptr);
            _exit(1);
        }
        close(ends[1]);
        char url[100];
        const ssize_t length = read(ends[0], url, sizeof url);
        close(ends[0]);
        if (length <= 1) return;
        setenv("VELK_HOST_URL", (std::string(url, static_cast<size_t>(length) - 1) + "/").c_str(), 1);
        setenv("VELK_DATA_FOLDER", (folder_.Path() / "device").c_str(), 1);
    }
    ~World() {
        kill(server_, SIGKILL);
        waitpid(server_, nullptr, 0);
    }

  private:
    TemporaryFolder folder_;
    pid_t server_ = 0;
};

class Client {
  public:
    Client() : window_(Window::Open({.offscreen = true}, error_)) {
        if (!window_) return;
        display_ = std::make_unique<Display>(game, *window_);
        if (const Outcome started = StartClient(package); !started) return;
        // Whatever the game asks, the player agrees.
        Shell::ShowMessage = [](std::string, std::string, Callback<> onOk) {
            if (onOk) onOk();
        };
        Shell::ShowQuestion = [](std::string, std::string, Callback<> onOk, Callback<>) {
            if (onOk) onOk();
        };
        isRunning_ = true;
    }

    bool ShowFirstPicture() {
        game.Step(0);
        return isRunning_ && window_->ReadPixels().width > 0;
    }

    // Runs as many frames a second as the client does.
    Waited RunUntil(const std::function<bool()>& isSo) {
        if (!isRunning_) return {};
        Waited waited{.seconds = 0};
        const Stopwatch watch;
        while (!isSo()) {
            if (watch.Seconds() > 60) return {};
            const Stopwatch frame;
            const double length = 1.0 / game.frameRate;
            game.Step(length);
            waited.gameSeconds += length;
            game.Rest(length - frame.Seconds());
            if (game.Find("ConnectingCanvas")) waited.forServer += frame.Seconds();
        }
        waited.seconds = watch.Seconds();
        return waited;
    }

    Game game;

  private:
    std::string error_;
    std::unique_ptr<Window> window_;
    std::unique_ptr<Display> display_;
    bool isRunning_ = false;
};

Waited StartToTitle() {
    const Stopwatch watch;
    Client client;
    return {client.ShowFirstPicture() ? watch.Seconds() : -1};
}

bool IsHomeUsable(Game& game) {
    const Object* quest = game.SceneName() == "Home" ? game.FindPath("Canvas/Quest") : nullptr;
    return quest && quest->Scale().y == 1 && !TransitionManager::Instance()->IsTransition &&
           !game.Find("ConnectingCanvas");
}

// The first visit: an account, all bundles, and the day's login bonus.
Waited Register() {
    Client client;
    client.RunUntil([] { return !GameSettings::ApiUrl.empty(); });
    ApiRegisterUser request;
    request.nickname = "ソラリス";
    request.device_id = NewGuid();
    request.tutorial_skip_flg = 1;
    SceneTutorialManager::Instance()->MarkAllRead();
    PlayerPrefsData::DeviceId = request.device_id;
    ConnectionManager::Request(nullptr, request, {.success = [](ResponseRegisterUser& reply) {
        PlayerPrefsData::LoginId = reply.login_id;
    }});
    client.RunUntil([] { return !PlayerPrefsData::LoginId.Get().empty(); });
    client.game.Find<TitleControl>()->OnClickStartButton();
    const Waited waited = client.RunUntil([&] { return client.game.SceneName() == "Home"; });
    return Preferences::Shared().Save() ? waited : Waited{};
}

Waited GoHome(Client& client) {
    client.RunUntil([] { return !GameSettings::ApiUrl.empty(); });
    client.game.Find<TitleControl>()->OnClickStartButton();
    return client.RunUntil([&] { return IsHomeUsable(client.game); });
}

Waited TapToHome() {
    Client client;
    return GoHome(client);
}

Vec2 MiddleOf(const Object& object) { return Canvas::ToScreen(object, object.Bounds().Center()); }

// It has its picture, and a finger would reach its first area.
bool IsMapUsable(Game& game) {
    const Object* area = game.FindPath("Canvas/Map/Areas/Quest1/Marker/Button");
    return area && Canvas::TopmostAt(MiddleOf(*area)) == area &&
           !TransitionManager::Instance()->IsTransition &&
           game.FindPath("Canvas/Map/Background")->Get<Image>()->sprite;
}

Waited TapToQuestMap() {
    Client client;
    if (GoHome(client).seconds < 0) return {};
    const Stopwatch looking;
    client.RunUntil([&] { return looking.Seconds() > 1; });
    const Vec2 button = MiddleOf(*client.game.FindPath("Canvas/Quest/Button"));
    for (const auto kind : {InputEvent::Kind::Down, InputEvent::Kind::Up})
        Input::Current().Add({kind, 0, button});
    return client.RunUntil([&] { return IsMapUsable(client.game); });
}

void Measure(benchmark::State& state, Waited (*work)()) {
    double seconds = 0, forServer = 0, gameSeconds = 0;
    for (auto _ : state) {
        const Waited waited = InItsOwnProcess(work);
        if (waited.seconds < 0) return state.SkipWithError("it never came: ./play makes what it needs");
        state.SetIterationTime(waited.seconds);
        seconds += waited.seconds;
        forServer += waited.forServer;
        gameSeconds += waited.gameSeconds;
    }
    if (forServer > 0) state.counters["server_share"] = forServer / seconds;
    if (gameSeconds > 0) state.counters["game_ms"] = {gameSeconds * 1000, benchmark::Counter::kAvgIterations};
}

void Title(benchmark::State& state) {
    const World world;
    Measure(state, StartToTitle);
}

void Home(benchmark::State& state) {
    const World world;
    if (InItsOwnProcess(Register).seconds < 0) return state.SkipWithError("nobody could register");
    Measure(state, TapToHome);
}

void QuestMap(benchmark::State& state) {
    const World world;
    if (InItsOwnProcess(Register).seconds < 0 || InItsOwnProcess(TapToQuestMap).seconds < 0)
        return state.SkipWithError("nobody could register and fetch the map");
    Measure(state, TapToQuestMap);
}

BENCHMARK(Title)->Name("title")->Unit(benchmark::kMillisecond)->UseManualTime();
BENCHMARK(Home)->Name("home")->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(5);
BENCHMARK(QuestMap)->Name("quest_map")->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(5);

}  // namespace
