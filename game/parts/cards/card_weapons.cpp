#include "game/parts/cards/card_weapons.h"

#include "engine/scene/object.h"

void CardWeapons::Show(const Card& card, RemotePicture::Meanwhile meanwhile) {
    const bool isArmed = card && card.IsUnit();
    _weaponsContent->SetActive(isArmed);
    if (!isArmed) return;
    for (int number = 1; const Ref<Image>& weapon : _weaponList)
        RemotePicture::Show(*weapon, ResourceManager::EvolutionWeapon, card.WeaponName(number++), meanwhile);
}
