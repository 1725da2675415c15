// How long a battle keeps its player, at the speed and the frame rate that he has chosen. The clock counts frames, so
// no machine is too slow to tell.
#pragma once

#include "game/battle/control/battle_initializer.h"
#include "server/played/local_battle.h"

namespace battle {

// The same draws each time. From the battle's first frame to the last, in seconds.
inline double SecondsOf(LocalBattle& game, const LocalBattle::Quest& quest, int speedIndex, int frameRate) {
    BattleSetting::Instance().SetSpeedIndex(speedIndex);
    BattleInitializer::SingleControl = []() -> const TypeInfo& {
        Random::Shared() = Random(7);  // where the new controller takes its seed from
        return BattleSceneControl::Type();
    };
    game.frameSeconds = 1.0 / frameRate;
    game.Begin(quest);
    BattleInitializer::SingleControl = &BattleSceneControl::Type;

    const Game& clock = game.stage.game;
    const auto& control = *clock.Find<BattleSceneControl>();
    const double begun = clock.RealTime();
    game.PlayUntil([&] { return control.IsEnded(); });
    const double seconds = clock.RealTime() - begun;
    game.PlayToTheEnd();
    game.Leave();
    return seconds;
}

}  // namespace battle
