#include "game/client/tour/ways.h"

namespace {

constexpr double step = 0.1;
constexpr int mostSteps = 600;

// Lets the capsules open, and hurries each cut-in on.
void HurryUntil(Visitor& you, const std::function<bool()>& isSo) {
    for (int steps = 0; !isSo(); steps++) {
        if (steps == mostSteps) throw StageError("the draw's show does not end");
        if (you.stage.IsActive("CutIn/Screen") && !you.stage.IsActive("View/NextButton"))
            you.stage.Tap("CutIn/Screen");
        you.PassFrame(step);
    }
}

}  // namespace

void TourDrawShow(Tourist& you) {
    you.See("View/OpenButton", "draw-curtain");
    you.Tap("View/OpenButton");
    you.Pass(1.8);
    you.TakePicture("draw-wardens");
    you.Pass(3.4);
    you.TakePicture("draw-machine");
    you.See("View/AllOpenButton", "draw-capsules");
    you.stage.Tap("View/AllOpenButton");

    const auto isActive = [&you](std::string_view path) { return you.stage.IsActive(path); };
    HurryUntil(you, [&] { return isActive("CutIn/Screen") || isActive("View/NextButton"); });
    if (isActive("CutIn/Screen")) {  // chance may have brought nothing new
        you.WaitFor("CutIn/Film/New");
        you.Pass(0.25);
        you.TakePicture("draw-new-card");
    }
    HurryUntil(you, [&] { return isActive("Capsule9/Card") && !isActive("CutIn/Film"); });
    you.Pass(1.5);
    you.TakePicture("draw-cards");
    you.Tap("View/NextButton");
}

void SkipDrawShow(Visitor& you) {
    you.Tap("View/OpenButton");
    you.Tap("View/SkipButton");
    HurryUntil(you, [&] { return !you.stage.IsActive("Show/View"); });
}
