#include "game/app/tour.h"

#include <fmt/format.h>

#include <chrono>

#include "engine/net/http.h"
#include "engine/ui/stage.h"
#include "game/app/client.h"

namespace {

class Tour {
  public:
    explicit Tour(std::filesystem::path pictures) : pictures_(std::move(pictures)) {}

    // Runs in real time, since the server answers in it, until the thing can be seen.
    void WaitFor(std::string_view path, double seconds = 30) {
        using Clock = std::chrono::steady_clock;
        const Clock::time_point end = Clock::now() + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(seconds));
        while (!stage.IsVisible(path)) {
            if (Clock::now() > end) throw StageError(fmt::format("{} never came", path));
            Pass(1.0 / 30);
        }
    }
    void Pass(double seconds) {
        for (; seconds > 0; seconds -= 1.0 / 30) {
            Http::Work(1.0 / 30);
            stage.Step(1.0 / 30);
        }
    }
    void TakePicture(std::string_view name) {
        stage.SavePng((pictures_ / fmt::format("{:02}-{}.png", ++count_, name)).string());
        fmt::print("{}\n", name);
        std::fflush(stdout);
    }
    // Waits for a button, lets everything settle, takes the screen's picture if it has a name, and taps as soon as
    // nothing lies over the button any more.
    void Tap(std::string_view path, std::string_view name = {}) {
        WaitFor(path);
        Pass(0.7);
        if (!name.empty()) TakePicture(name);
        for (int tries = 0;; tries++) try {
                stage.Tap(path);
                return Pass(0.6);  // a dialog needs as long to go
            } catch (const StageError&) {
                if (tries == 50) throw;
                Pass(0.1);
            }
    }

    Stage stage;

  private:
    std::filesystem::path pictures_;
    int count_ = 0;
};

}  // namespace

Outcome TakeTour(const std::filesystem::path& package, const std::filesystem::path& pictures) {
    std::filesystem::create_directories(pictures);
    Tour tour(pictures);
    try {
        if (Outcome started = StartClient(package); !started) return started;
        tour.WaitFor("Splash/Name");
        tour.Pass(0.9);
        tour.TakePicture("splash");
        tour.Tap("Main/Start", "title");
        tour.WaitFor("RuleContents/Text");
        tour.Tap("Rule/Check", "rules");
        tour.Tap("Privacy/Check");
        tour.Tap("Buttons/OK");
        tour.Tap("EditContents/Field", "name");
        tour.stage.Type("ソラリス");
        tour.Tap("Buttons/OK");
        tour.Tap("Buttons/Regist", "confirm");
        tour.Tap("Buttons/OK", "download");
        tour.Tap("Buttons/OK", "downloaded");
        tour.WaitFor("LoginCanvas");
        tour.Pass(8);
        tour.Tap("LoginCanvas/Panel", "login-bonus");
        tour.Pass(3);
        tour.Tap("LoginCanvas/Panel", "tomorrow");
        tour.Pass(2);
        tour.WaitFor("Canvas/Quest");
        tour.TakePicture("home");
        tour.stage.Tap("Canvas/Leader/Cards/0/Touch");
        tour.Pass(0.5);
        tour.TakePicture("leader");
        tour.Tap("Navigation/Toggle");
        tour.Tap("MaskBase/Menu", "navigation");
        tour.Tap("MenuPanel/Option", "menu");
        tour.Pass(1.5);
        tour.TakePicture("options");
        return {};
    } catch (const StageError& error) {
        tour.TakePicture("stopped-here");
        return Outcome::Failed(error.what());
    }
}
