#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "data/save/ServerDataManager.h"
#include "net/MatchDataManager.h"
#include "net/ServiceManager.h"
#include "support/GameDriver.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

using game::CombatMatchService;
using game::GetData;
using game::PlayerDB;

namespace {

engine::Task<> FindOpponent(std::optional<game::OpponentMatchData>* found) {
    CombatMatchService::Wish wish;
    wish.matchid = "search";
    *found = co_await game::ServiceManager::Ins().GetService<CombatMatchService>()->Matching(wish);
}

}   // namespace

TEST(TwoPlayers, OfOneMachineMeetAsOpponents) {
    const TempFolder machine;
    {
        GameDriver game(machine.Path(), "anne");
        game.EnterCity();
        GetData<PlayerDB>().NickName = "Anne";
        GetData<PlayerDB>().CupNum = 250;
        game::MatchDataManager::Ins().RefreshSelfData();
        const engine::Task<bool> saved = game::ServerDataManager::Ins().SaveAndWait();
        EXPECT_TRUE(game.WaitUntil([&] { return saved.IsDone(); }, "the server to have it"));
    }
    GameDriver game(machine.Path(), "ben");
    game.EnterCity();
    EXPECT_EQ(GetData<PlayerDB>().CupNum, 0) << "his data is his own";
    std::optional<game::OpponentMatchData> opponent;
    const engine::Task<> search = FindOpponent(&opponent);
    ASSERT_TRUE(game.WaitUntil([&] { return opponent.has_value(); }, "an opponent"));
    EXPECT_EQ(opponent->uname, "Anne");
    EXPECT_EQ(opponent->cup, 250);
}
