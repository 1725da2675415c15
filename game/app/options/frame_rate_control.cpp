#include "game/app/options/frame_rate_control.h"

#include "game/data/player_prefs_data.h"

void FrameRateControl::Awake() { Choose(PlayerPrefsData::FPS < 31 ? 30 : 60); }

void FrameRateControl::Choose(int framesPerSecond) {
    const bool isHigh = framesPerSecond > 30;
    _lowButton->sprite = _fpsButtonList[isHigh ? 0 : 1];
    _highButton->sprite = _fpsButtonList[isHigh ? 3 : 2];
    PlayerPrefsData::FPS = framesPerSecond;
}
