// How the player wants battles to run. Speed and permission to skip last until the program ends or `Release`
// is called; the chosen speed and auto play are kept on the device.
#pragma once

#include "game/data/player_prefs_data.h"

namespace battle {

class BattleSetting {
  public:
    float Speed = 1;         // the time scale of battles
    bool EnableSkip = true;  // a skip would do something now; never where several play

    static BattleSetting& Instance() { return instance_; }
    static void Release() { instance_ = {}; }

    int SpeedIndex() const { return PlayerPrefsData::BattleSpeed; }
    void SetSpeedIndex(int index) { PlayerPrefsData::BattleSpeed = index; }
    bool AutoMode() const { return PlayerPrefsData::BattleAuto != 0; }
    void SetAutoMode(bool isOn) { PlayerPrefsData::BattleAuto = isOn; }

  private:
    static BattleSetting instance_;
};

inline BattleSetting BattleSetting::instance_;

}  // namespace battle
