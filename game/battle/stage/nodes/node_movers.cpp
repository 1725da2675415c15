#include "game/battle/stage/nodes/node_movers.h"

#include "engine/base/log.h"
#include "engine/scene/game.h"

namespace battle {

void AutoTranslateLiner::Update() {
    object().SetPosition(object().Position() + TranslateVector * (Game::Current().DeltaTime() * Scale));
}

void BattleOffsetMover::StartMove(Vec3 target, int frames) {
    framesLeft_ = std::max(frames, 1);
    step_ = {0, target.y / static_cast<float>(framesLeft_), 0};
    Log::Info("BattleOffsetMover 結果 : (0, {}, 0) :: 目指す座標 = ({}, {}, {}) :: フレーム数 = {}", step_.y,
              target.x, target.y, target.z, frames);
}

void BattleOffsetMover::LateUpdate() {
    if (framesLeft_ == 0) return;
    object().SetPosition(object().Position() + step_);
    if (--framesLeft_ == 0) Destroy();
}

}  // namespace battle
