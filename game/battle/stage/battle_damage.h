// The top of a damage number: carries the hit that the number shows, and keeps it on the HUD over a point of the world
// for as long as the shot is seen. The pop-up beside it applies the hit.
#pragma once

#include <memory>

#include "engine/draw/camera.h"
#include "engine/scene/template.h"
#include "game/battle/engine/attack/battle_attack_status.h"

namespace battle {

class BattleDamage : public Component {
    FIELDS(BattleDamage, Component, )
    ACTIONS(BattleDamage, OnDamageViewEnd)

    static constexpr int Order = -1;  // the pop-up finds itself in its place

    static inline Ref<Object> DamageRoot;  // on the HUD's canvas: where numbers go when they start
    static inline Prefab DamagePrefab;     // takes the place of the battle's own template

    static bool CanCreate();  // false, and an error in the log, when there is no template
    static BattleDamage* Create(const BattleAttackStatus::Damage& hit);
    void SetWorldPosition(Camera& camera, Vec3 point);  // it ends with the camera

    // Shared with the pop-up: who wants a hit without its number removes this component at once.
    const std::shared_ptr<BattleAttackStatus::Damage> m_ExtraData =
        std::make_shared<BattleAttackStatus::Damage>();

    void OnDamageViewEnd() {}
    void Start() override;
    void LateUpdate() override;

  private:
    void Place();

    bool isPlaced_ = false;
    Ref<Camera> m_TargetCamera;
    Vec3 m_TargetPosition;
};

}  // namespace battle
