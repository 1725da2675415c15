// Shown between two waves: the team, the wave that has just been beaten and the next two, as dots. The last enemy blinks
// out and the next wave closes in; a boss sets off the alarm. A clip of its object says when it is over. From then on it
// only covers the field, until it is opened.
#pragma once

#include "engine/scene/template.h"
#include "engine/ui/image.h"
#include "game/battle/engine/battle_types.h"
#include "game/battle/hud/radar/wave_no_control.h"

namespace battle {

class RadarMarker;

class RadarControl : public Component {
    FIELDS(RadarControl, Component,
        (Ref<Object>, _markerBase)
        (Prefab, _radarMarker)
        (Ref<WaveNoControl>, _waveChange)
        (Ref<Image>, _base)
        (Ref<Image>, _searchLight)
        (Ref<Image>, _line)
        (Ref<Image>, _bgBase)  // the alarm
        (Ref<Image>, _bgRed))
    ACTIONS(RadarControl, OnWaveChange)

    void SearchStart(const BattleCharacterStatus* beaten);  // who blinks out; may be none
    void OnWaveChange();
    void Open();  // on what stands behind it by now

  private:
    void ShowLook(bool isAlarm);
    void MarkTeam(const BattleCharacterStatus* beaten);
    void MarkWave(int wave, const BattleCharacterStatus* beaten);
    RadarMarker& AddMarker();
    void changePos(int wave);
    void StartAlarm();
};

}  // namespace battle
