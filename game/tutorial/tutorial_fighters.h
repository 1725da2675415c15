// What the tutorial's script asks of the running battle, and does to it. A fighter is named by his place, 1, 2 ... in the
// team and -1, -2 ... in the wave. Without a battle nothing happens and nothing comes true.
#pragma once

#include <functional>
#include <vector>

#include "game/tutorial/tutorial_script.h"

class TutorialFighters {
  public:
    static std::function<bool()> TurnHasCome(int turn);
    static std::function<bool()> WaveHasCome(int wave);
    static std::function<bool()> ShieldHasFallen(int place, int shield);  // also when nobody is there
    static std::function<bool()> IsOnTheField(int characterId);

    bool Run(const TutorialLine& line);  // false for a line that is not about fighters
    void KeepStanding();                 // every frame: the fallen leave a frame after their last hit

  private:
    std::vector<int> _immortalList;  // characters of the team, until this battle ends
};
