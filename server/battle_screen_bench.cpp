// A battle on the screen: what a frame costs at the height of a blow, against filling as many pixels with nothing else to
// do; and how long the player waits from the tap on start to its first picture.
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include "engine/device/window.h"
#include "engine/ui/display.h"
#include "game/battle/stage/battle_damage.h"
#include "server/local_battle.h"

namespace {

const LocalBattle::Quest quest{.area = 4, .cards = {103, 203, 303, 403, 503}};
constexpr int width = 1136, height = 640;
const Box wholeView{{-1, -1}, {2, 2}};

struct Screen {
    std::string error;
    std::unique_ptr<Window> window = Window::Open({.offscreen = true}, error);
    Renderer renderer;
    Painter painter{&renderer};

    void DrawGame() {
        Display::LayOut();
        Display::DrawGame(painter);
        glFinish();
    }
    void BeginFlat() {
        painter.Begin({Mat4(), {{}, {width, height}}});
        painter.matrix = {};
        painter.color = {};
    }

    // How often the game's frame covers the screen: the stencil counts each pixel's layers, and light adds them up.
    double Layers() {
        GLuint frame = 0, buffers[2];
        glGenFramebuffers(1, &frame);
        glGenRenderbuffers(2, buffers);
        glBindFramebuffer(GL_FRAMEBUFFER, frame);
        for (const int stencil : {0, 1}) {
            glBindRenderbuffer(GL_RENDERBUFFER, buffers[stencil]);
            glRenderbufferStorage(GL_RENDERBUFFER, stencil ? GL_STENCIL_INDEX8 : GL_RGBA8, width, height);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, stencil ? GL_STENCIL_ATTACHMENT : GL_COLOR_ATTACHMENT0,
                                      GL_RENDERBUFFER, buffers[stencil]);
        }
        glClear(GL_STENCIL_BUFFER_BIT);
        glEnable(GL_STENCIL_TEST);
        glStencilOp(GL_INCR, GL_INCR, GL_INCR);
        DrawGame();
        glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
        painter.Clear({{}, {width, height}}, {0, 0, 0, 1});
        for (int layer = 1; layer < 256; layer++) {
            glStencilFunc(GL_LEQUAL, layer, 255);
            BeginFlat();
            painter.blend = Blend::Add;
            painter.Draw(wholeView, {1.f / 255, 0, 0, 1});
            painter.End();
        }
        const Picture counts = window->ReadPixels();
        glDisable(GL_STENCIL_TEST);
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        double sum = 0;
        for (size_t red = 0; red < counts.pixels.size(); red += 4) sum += counts.pixels[red];
        return sum / (width * height);
    }
};

double layers = 0;

bool IsThreeOnThree(const battle::BattleInfomation& battle) {
    const auto isFull = [](const battle::BattleWaveStatus* side) {
        return std::ranges::count_if(side->m_SortieCharacters, [](auto* fighter) { return fighter; }) == 3;
    };
    return isFull(battle.m_CurrentTeam) && isFull(battle.m_CurrentWave);
}

void Frame(benchmark::State& state) {
    Screen screen;
    LocalBattle battle;
    battle.Begin(quest);
    battle.PlayUntil([&] {
        return IsThreeOnThree(battle.Infomation()) && battle.stage.game.Find<battle::BattleDamage>();
    });
    battle.Step();
    screen.DrawGame();
    layers = screen.Layers();
    for (auto _ : state) {
        battle.stage.Step(0);
        screen.DrawGame();
    }
    state.counters["layers"] = layers;
    state.counters["frames"] = {double(state.iterations()), benchmark::Counter::kIsRate};

    // Among the next frames are those that build scenes. Without drawing.
    double longest = 0;
    for (int frame = 0; frame < 300; frame++) {
        const Stopwatch watch;
        battle.stage.Step(1.0 / 30);
        longest = std::max(longest, watch.Seconds());
    }
    state.counters["longest_step_ms"] = longest * 1000;
}

void Bare(benchmark::State& state) {
    Screen screen;
    Picture picture(width, height);
    std::ranges::fill(picture.pixels, 128);
    const Sprite sprite("", std::make_shared<Texture>(std::move(picture)));
    for (auto _ : state) {
        screen.painter.Clear({{}, {width, height}}, {0, 0, 0, 1});
        screen.BeginFlat();
        for (double left = layers; left > 0; left--)
            screen.painter.Draw(sprite, wholeView, Fill{.amount = float(std::min(left, 1.0))});
        screen.painter.End();
        glFinish();
    }
}

// Runs and draws as many frames a second as the client does.
class WatchedBattle : private Screen, public LocalBattle {
  public:
    void Step() override {
        const Stopwatch frame;
        stage.Step(std::exchange(last_, 0));
        DrawGame();
        stage.game.Rest(1.0 / stage.game.frameRate - frame.Seconds());
        last_ = frame.Seconds();
    }

  private:
    double last_ = 0;
};

void Open(benchmark::State& state) {
    WatchedBattle battle;
    battle.Begin(quest);  // fills the cache
    double seconds = 0, forServer = 0;
    for (auto _ : state) {
        battle.Leave();
        const Stopwatch watch;
        battle.Sortie(quest);
        forServer += watch.Seconds();
        battle.PlayUntil([&] { return battle.stage.game.SceneName() == "Battle"; });
        state.SetIterationTime(watch.Seconds());
        seconds += watch.Seconds();
    }
    state.counters["server_share"] = forServer / seconds;
}

BENCHMARK(Frame)->Name("battle_view")->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(200);
BENCHMARK(Bare)->Name("battle_view/reference")->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(200);
BENCHMARK(Open)->Name("battle_open")->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(5);

}  // namespace
