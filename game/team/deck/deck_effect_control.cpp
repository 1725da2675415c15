#include "game/team/deck/deck_effect_control.h"

EffectControl::Plan DeckEffectControl::MakePlan() {
    return {.groups = {{0, {_omakaseButton}},
                       {1, {_abilityButton}},
                       {2, {_supportButton}},
                       {3, _cardBase},
                       {4, {_teamNumImage}}},
            .images = {_background}};
}
