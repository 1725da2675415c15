#include "game/battle/hud/team/equip_weapon_cell.h"

#include "engine/ui/widgets/button.h"
#include "game/battle/hud/hud_util.h"

namespace battle {

void EquipWeaponCell::Fill(const BattleWeaponStatus* weapon, SpritePtr picture, bool isInHand) {
    _baseFrame->sprite = isInHand ? _selectedFrameSprite : _defaultFrameSprite;
    _weaponIcon->sprite = std::move(picture);
    _weaponName->text = weapon ? weapon->m_Name : "未装備";
    _remainingNum->text = weapon && weapon->HasLimit() ? fmt::format("{}回", weapon->m_UseCount) : "-回";
    Show(_equippedIcon, isInHand);
    Show(_weaponIcon, weapon != nullptr);
    Show(_noData, !weapon);
    Show(_nonEquipFrame, !weapon);
    SetEquipConfirmCell(false);
    Get<Button>()->SetEnabled(weapon != nullptr);
}

}  // namespace battle
