// For tests of the quest screens: a new account, logged in at the server in this program, played by touch.
//
//     TEST_F(QuestTest, ...) {
//         Clear(3);          // the story's first areas
//         Enter("Quest");
//         game->Tap("Quest4/Marker/Button");
#pragma once

#include <gtest/gtest.h>

#include "game/data/last_played.h"
#include "server/played/local_battle.h"

class QuestTest : public testing::Test {
  protected:
    void SetUp() override {
        if (!LocalBattle::HasContent()) GTEST_SKIP() << "./test makes the content that this needs";
        game.emplace();
        Log::enabled = false;
        lastPlayed = {};
    }
    void TearDown() override {
        game.reset();
        Log::enabled = true;
    }

    // What the server keeps of the player; the client learns of it with the next reply.
    void Clear(int lastArea, int stars = 3) {
        for (int id = 1; id <= lastArea; id++) {
            if (game->Account().Rank(id) > 0) continue;
            Player::Area& area = game->Account().areas.emplace_back();
            area.mst_quest_area_id = id;
            area.rank = stars;
        }
    }
    void SetAp(int ap) { game->Account().SetAp(game->design(), DateTime::Now(), ap); }
    int Ap() { return game->Account().Ap(game->design(), DateTime::Now()); }

    void Enter(const std::string& scene) {
        TransitionManager::Instance()->LoadSceneEffect(scene);
        Reach(scene);
    }
    // Until the scene stands, has its reply, and has unfolded.
    void Reach(std::string_view scene) {
        game->PlayUntil([&] {
            return stage().game.SceneName() == scene && !TransitionManager::Instance()->IsTransition;
        }, 3000);
        Settle();
    }
    void Settle() {
        game->PlayUntil([] { return !Http::IsAnyUnderWay(); });
        game->Pass(0.7);
    }

    Stage& stage() { return game->stage; }

    std::optional<LocalBattle> game;
};
