#include "game/team/support/support_formation_effect_control.h"

EffectControl::Plan SupportFormationEffectControl::MakePlan() {
    return {.groups = {{0, {_abilityButton}},
                       {1, {_changeOrderButton}},
                       {2, {_changeCardToggle}},
                       {3, {_cardBase}},
                       {4, {_leaderObj}}},
            .images = {_background}};
}
