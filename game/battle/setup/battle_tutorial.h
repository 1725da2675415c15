// What a battle tells a running tutorial. The tutorial fills these in as its own; without one they are empty, and the
// battle takes its usual course.
#pragma once

#include "engine/scene/callback.h"

struct ResponseQuestResult;

namespace battle {

struct BattleTutorial {
    static inline Callback<> OnBattleShown;         // the fade into the battle has ended
    static inline Callback<> OnLineUp;              // both sides are in view, before a turn
    static inline Callback<> OnDamageDisp;          // a number shows its last digit
    static inline Callback<Callback<>> OnBreakEnd;  // with what lets the battle go on
    static inline Callback<> OnResultEnd;  // the film of the result is over; again with each of its loops
    // Reports the result in place of the battle: with what takes the reply, and what follows the message of a failure.
    static inline Callback<Callback<ResponseQuestResult&>, Callback<>> QuestEnd;

    static bool IsRunning() { return bool(QuestEnd); }
};

}  // namespace battle
