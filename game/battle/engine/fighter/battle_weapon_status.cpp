#include "game/battle/engine/fighter/battle_weapon_status.h"

#include "game/data/amount.h"
#include "game/data/master/abilities.h"

namespace battle {

BattleWeaponStatus::BattleWeaponStatus(const MstWeapon& weapon, const AttackRange& range)
    : AnimationId(weapon.animation_id),
      ReloadTime(Limit(weapon.reload_time)),
      m_WeaponID(weapon.mst_weapon_id),
      m_Name(weapon.name),
      m_Details(weapon.flavor_text),
      m_AttackInfo(static_cast<WeaponType>(weapon.weapon_attribute), weapon.power_factor, weapon.attack_count,
                   range, static_cast<float>(weapon.hit_percentage),
                   static_cast<float>(weapon.critical_percentage)),
      m_UseCount(weapon.use_limit_num),
      m_UseCountMax(weapon.use_limit_num) {}

}  // namespace battle
