#include "game/battle/stage/battle_damage.h"

#include "engine/base/log.h"
#include "engine/ui/canvas.h"
#include "game/battle/setup/battle_resource.h"

namespace battle {

namespace {

Prefab Template() {
    if (BattleDamage::DamagePrefab) return BattleDamage::DamagePrefab;
    if (const auto own = BattleResource::Load<Prefab>("Battle/Prefabs/DamageView")) return *own;
    Log::Error("BattleDamage.DamagePrefabがnullです。");
    return {};
}

}  // namespace

bool BattleDamage::CanCreate() { return static_cast<bool>(Template()); }

BattleDamage* BattleDamage::Create(const BattleAttackStatus::Damage& hit) {
    Object* object = Template().Create();
    if (!object) return nullptr;
    auto* number = object->Get<BattleDamage>();
    if (number)
        *number->m_ExtraData = hit;
    else
        object->Destroy();
    return number;
}

void BattleDamage::SetWorldPosition(Camera& camera, Vec3 point) {
    isPlaced_ = true;
    m_TargetCamera = &camera;
    m_TargetPosition = point;
    Place();
}

void BattleDamage::Start() {
    object().SetParent(DamageRoot.Get(), false);
    object().SetPosition({});
    object().SetRotation({});
    Place();
}

void BattleDamage::LateUpdate() {
    if (isPlaced_ && !(m_TargetCamera && m_TargetCamera->IsOn())) return object().Destroy();
    Place();
}

void BattleDamage::Place() {
    if (!m_TargetCamera || !object().Parent()) return;
    const Vec2 pixel = m_TargetCamera->ToScreen(m_TargetPosition).XY();
    if (const auto at = Canvas::ToLocal(*object().Parent(), pixel)) object().SetPosition({at->x, at->y, 0});
}

}  // namespace battle
