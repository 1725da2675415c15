#include "game/battle/unopened/battle_ui_anime.h"

#include "engine/scene/tween.h"

namespace battle {

namespace {

void SlideToWorldHeight(Object& layer, float height) {
    Vec3 goal = layer.WorldPosition();
    goal.y = height;
    Tween::Move(layer, layer.Parent() ? layer.Parent()->ToLocal(goal) : goal, 0.5f);
}

}  // namespace

void BattleUIAnime::StartAnimation() {
    SlideToWorldHeight(*m_BackUI, BACK_UI_GOAL_POS_Y);
    SlideToWorldHeight(*m_FrontUI, FRONT_UI_GOAL_POS_Y);
}

}  // namespace battle
