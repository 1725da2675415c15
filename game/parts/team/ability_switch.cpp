#include "game/parts/team/ability_switch.h"

void AbilitySwitch::Set(bool isOn) {
    _abilityButton->SetActive(!isOn);
    _abilityCloseButton->SetActive(isOn);
    onChanged(isOn);
}
