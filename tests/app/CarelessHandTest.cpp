#include "support/CarelessHand.h"
#include "support/ExcuseLog.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

void PlaySoundly(CarelessHand& hand, std::chrono::seconds time) {
    hand.Play(time);
    for (const std::string& fault : hand.Faults()) ADD_FAILURE() << fault;
    for (const std::string& line : hand.ExcusedErrors()) ExcuseLog(line);
}

}   // namespace

// bench_careless plays for hours.
TEST(CarelessHand, CannotBreakTheTutorial) {
    CarelessHand hand({.Who = CarelessHand::Player::Newcomer, .Seed = 1, .MishapSeconds = 20});
    PlaySoundly(hand, 60s);
    EXPECT_TRUE(hand.ReachedWindows().contains("Guide"));
    EXPECT_GT(hand.LadderBattles, 0);
}

TEST(CarelessHand, CannotBreakAVeteransGame) {
    CarelessHand hand({.Who = CarelessHand::Player::Veteran,
                       .Seed = 1,
                       .MishapSeconds = 20,
                       .StrollSeconds = 60,
                       .Exhibits = {{"PvP"}, {"DivineTree"}, {"Fund"}}});
    PlaySoundly(hand, 90s);
    EXPECT_GT(hand.ReachedWindows().size(), 15u);
}
