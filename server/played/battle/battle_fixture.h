// For tests of a battle on the screen, against the server.
#pragma once

#include <gtest/gtest.h>

#include <optional>

#include "server/played/local_battle.h"

namespace battle {

inline const LocalBattle::Quest easy{.cards = {103, 203, 303}, .level = 50};

class PlayedBattleTest : public testing::Test {
  protected:
    void SetUp() override {
        if (!LocalBattle::HasContent()) GTEST_SKIP() << "./test makes the content that this needs";
        game.emplace(LocalBattle::Lean);
        game->frameSeconds = 2;
    }
    void TearDown() override {
        game.reset();
        BattleSetting::Release();
        Log::enabled = true;
    }

    void BeginAllButWon(LocalBattle::Quest quest = {}) {
        quest.cards = easy.cards;
        quest.level = easy.level;
        game->Begin(quest);
        for (const BattleWaveStatus* wave : game->Information().m_WaveList)
            for (const auto& enemy : wave->m_Characters) enemy->m_ShieldMax = 1;
    }

    std::optional<LocalBattle> game;
};

}  // namespace battle
