// Makes the device vibrate, where it can.
#pragma once

#include "engine/device/device.h"

struct VibrateScript {
    static void vibrateByAndroid(int msec) { Device::Vibrate(msec); }
    static void vibrateByIos(int /*msec*/) { Device::Vibrate(); }  // it knows one length only
};
