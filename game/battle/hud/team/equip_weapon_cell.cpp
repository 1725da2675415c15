#include "game/battle/hud/team/equip_weapon_cell.h"

#include "engine/ui/widgets/button.h"
#include "game/battle/hud/hud_util.h"

namespace battle {

void EquipWeaponCell::Fill(const BattleWeaponStatus* weapon, SpritePtr picture, bool isInHand) {
    _baseFrame->sprite = isInHand ? _selectedFrameSprite : _defaultFrameSprite;
    _weaponIcon->sprite = std::move(picture);
    _weaponIcon->color = weapon && weapon->IsUsable() ? Color{} : Color{0.3f, 0.3f, 0.3f, 1};
    _weaponName->text = weapon ? weapon->m_Name : "未装備";
    _remainingNum->text = weapon && weapon->HasLimit() ? fmt::format("{}回", weapon->m_UseCount) : "-回";
    Show(_equippedIcon, isInHand);
    Show(_weaponIcon, weapon != nullptr);
    Show(_mark, weapon != nullptr);
    Show(_noData, !weapon);
    Show(_nonEquipFrame, !weapon);
    Get<Button>()->SetEnabled(weapon != nullptr);
}

}  // namespace battle
