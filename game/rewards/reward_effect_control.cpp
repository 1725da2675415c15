#include "game/rewards/reward_effect_control.h"

#include "engine/base/log.h"
#include "game/app/frame/common_manager.h"

void RewardEffectControl::Enter(ScrollView& list) {
    list.SetEnabled(false);
    setAction(true, 0, {&list, [&list] {
        Log::Info("ActiveScrollView");
        list.SetEnabled(true);
    }});
    CommonManager::Instance()->setEndEffectAction({});
}

void RewardEffectControl::Start() {
    constexpr float breath = 1.8f;  // seconds
    Tween::Scale(_character->object(), {1, 1.015f, 1}, breath).With(Ease::InOutSine).BackAndForth();
}

EffectControl::Plan RewardEffectControl::MakePlan() {
    Plan plan{.times = brisk,
              .first = {_missionBase},
              .images = {_background, _character},
              .pinned = _contentParent};
    for (int key = 0; const Ref<Object>& group : _groups) plan.groups[key++] = {group};
    return plan;
}
