#include "game/rewards/reward_screen.h"

#include "engine/base/log.h"

Routine RewardScreen::UnfoldList() {
    _scrollRect->SetEnabled(false);
    co_await Unfold();
    Log::Info("ActiveScrollView");
    _scrollRect->SetEnabled(true);
}
