#include "game/app/frame/leave_screen.h"

#include "game/app/frame/common_manager.h"
#include "game/app/scenes/transition_manager.h"
#include "game/ui/frame/effect_control.h"

namespace {

Ref<Object> touchBlock;

}  // namespace

void LeaveScreen(Component* screen, std::string scene) {
    constexpr float buttonSeconds = 0.2f;  // the button is seen to answer first
    const auto load = [scene = std::move(scene)] {
        FinishLeaving(scene);
        if (TransitionManager::Instance()->IsTransition)
            CommonManager::Instance()->setEnd();
        else
            EffectControl::setAction(true, 0, {});
    };
    BeginLeaving();
    EffectControl::setAction(false, buttonSeconds, {screen, load});
}

void BeginLeaving() {
    constexpr float longestSeconds = 2;  // an exit that something overtakes must not lock the game
    if (touchBlock) return;
    touchBlock = Object::Create("Leaving", &TransitionManager::Instance()->object());
    touchBlock->SetSize({1136, 640});
    touchBlock->Add<Image>()->color = {0, 0, 0, 0};
    Tween::Value(*touchBlock, 0, 1, longestSeconds, {}).Then([] { EndLeaving(); });
}

void FinishLeaving(const std::string& scene) {
    EndLeaving();
    TransitionManager::Instance()->LoadSceneEffect(scene);
}

void EndLeaving() {
    if (touchBlock) touchBlock->Destroy();
}

bool IsLeaving() { return static_cast<bool>(touchBlock); }
