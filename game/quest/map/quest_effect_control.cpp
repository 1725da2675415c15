#include "game/quest/map/quest_effect_control.h"

EffectControl::Plan QuestEffectControl::MakePlan() {
    return {.times = {.beforeFade = 0.05f},
            .groups = {{0, {_eventButton}}, {1, {_chapter}}, {2, {_allStar}}}};
}
