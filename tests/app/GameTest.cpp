#include "engine/core/Clock.h"
#include "support/GameDriver.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

TEST(Game, PlaysOnVirtualTime) {
    GameDriver game;
    game.Step(1s);
    EXPECT_NEAR(engine::Clock::Time(), 1, 0.001);
    game.Tap(200, 900);
    game.Step(60s);
    EXPECT_NEAR(engine::Clock::Time(), 61, 0.1);
}
