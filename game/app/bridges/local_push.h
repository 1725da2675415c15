// The note that the device shows its player after a while, such as that all AP are back.
#pragma once

#include <string>

#include "engine/device/notification.h"

struct LocalPush {
    // How the device draws attention to it. Desktops decide that for themselves.
    enum EFFECT_TYPE {
        USE_ALL,
        LIGHT,
        VIBRATE,
        SOUND,
        LIGHT_VIBRATE,
        LIGHT_SOUND,
        VIBRATE_SOUND,
        NOT_AT_ALL
    };

    // Replaces the one before. `name` and `largeIcon` matter to phones alone.
    static void setAlarm(const std::string& name, const std::string& title, const std::string& content,
                         int seconds, bool largeIcon, EFFECT_TYPE effect) {
        Notification::Schedule(title, content, seconds);
    }
    static void cancelAlarm() { Notification::Cancel(); }
};
