#include "game/parts/team/ability_switch.h"

#include "engine/ui/input.h"

void AbilitySwitch::Set(bool isOn) {
    Input::Current().IgnoreRepeats();
    _abilityButton->SetActive(!isOn);
    _abilityCloseButton->SetActive(isOn);
    onChanged(isOn);
}
