// Makes the device vibrate, where it can and the player lets it.
#pragma once

#include "engine/device/device.h"
#include "game/data/player_prefs_data.h"

struct VibrateScript {
    static void vibrateByAndroid(int msec) {
        if (PlayerPrefsData::Vibrates) Device::Vibrate(msec);
    }
    static void vibrateByIos(int /*msec*/) {  // it knows one length only
        if (PlayerPrefsData::Vibrates) Device::Vibrate();
    }
};
