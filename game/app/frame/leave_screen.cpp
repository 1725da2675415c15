#include "game/app/frame/leave_screen.h"

#include "game/app/frame/common_manager.h"
#include "game/app/scenes/transition_manager.h"
#include "game/ui/frame/effect_control.h"

void LeaveScreen(Component* screen, std::string scene) {
    constexpr float buttonSeconds = 0.2f;  // the button is seen to answer first
    const auto load = [scene = std::move(scene)] {
        TransitionManager& scenes = *TransitionManager::Instance();
        scenes.LoadSceneEffect(scene);
        if (scenes.IsTransition)
            CommonManager::Instance()->setEnd();
        else
            EffectControl::setAction(true, 0, {});
    };
    EffectControl::setAction(false, buttonSeconds, {screen, load});
}
