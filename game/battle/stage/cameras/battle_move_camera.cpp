#include "game/battle/stage/cameras/battle_move_camera.h"

namespace battle {

namespace {

constexpr float ZOOM_FRAME = 15;
constexpr float SET_CHARA_02_POS_X = 12;
constexpr float wholeWay = 6;

}  // namespace

void BattleMoveCamera::Setup(bool isEnemyScene, int charaDir) {
    const Vec3 scene = object().Parent() ? object().Parent()->WorldPosition() : Vec3{};
    const Vec3 own = object().WorldPosition();
    const float back = scene.x + (isEnemyScene ? -SET_CHARA_02_POS_X : SET_CHARA_02_POS_X);
    object().SetWorldPosition({own.x - back, own.y, scene.z});
    m_OneFrameOffset = static_cast<float>(charaDir) * back / ZOOM_FRAME;
}

void BattleMoveCamera::LateUpdate() {
    if (m_AddedOffset >= wholeWay) return Destroy();
    m_AddedOffset += std::abs(m_OneFrameOffset);
    object().SetWorldPosition(object().WorldPosition() + Vec3{m_OneFrameOffset, 0, 0});
}

}  // namespace battle
