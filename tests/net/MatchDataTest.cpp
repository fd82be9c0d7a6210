/*
 * Checks how the match data manager builds the player's own profile and how it takes, keeps or
 * drops an opponent. The fixture supplies two deployed heroes through a hook and small tables for
 * ranks, icons and monster types. Tests set the player's cups to choose a rank, let the server
 * find a saved profile or give a prepared answer, and then read the opponent from the manager,
 * which is a singleton.
 */
#include "net/MatchDataManager.h"
#include "net/NetHooks.h"

#include "data/hero/HeroSystemData.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/json/Json.h"
#include "server/SaveChannel.h"
#include "support/ExpectLog.h"
#include "support/OnlineGame.h"
#include "support/TestTables.h"
#include "tables/HatchMonsterTypeCfg.h"

using namespace game;
using server::Fault;
using server::Store;

namespace {

class MatchDataTest : public testing::Test {
protected:
    void SetUp() override {
        game.Service<CombatMatchService>();
        // The hook reads the fixture's list at each call, so it also sees heroes added after this
        // line.
        NetHooks::Ins().DeployedHeroes = [this] { return deployed; };
        for (const int cid : {501001, 501002}) deployed.push_back(std::make_shared<HeroData>(cid, 7));
    }

    // Another player's profile, as his game would save it.
    void Save(const std::string& player, const std::string& profile) {
        game.server->Run([&](Store::Texts& texts) {
            WriteSaved(texts, player, {{"Self_DB", R"({"Data":)" + profile + "}"}});
        });
    }

    OnlineGame game;
    // With 300 cups the player is past the 100 of rank 1 and within the 900 of rank 2, the one
    // rank that looks for players. Of the monster types only ID 2 has a weight above 0, so a
    // weighted draw has one possible result.
    TestTables tables{
        {"ArenaRank", "ID^UpRank^IsMatchPlayer^NeedAvgLevelRange\nint^int^int^float[]\n1^100^0^1;2\n2^900^1^4.5;9\n"},
        {"HatchMonsterType", "ID^HatchMonsterTypeWeight\nint^int\n1^0\n2^5\n3^0\n"},
        {"Hero", "ID^CampType\nint^int\n501001^1\n501002^1\n"},
        {"PlayerIcon", "ID^Type^LockWay\nint^int^int\n12^1^0\n101^2^0\n"}};
    LocalDataManager store;
    std::vector<std::shared_ptr<HeroData>> deployed;
    MatchDataManager& manager = MatchDataManager::Ins();
};

}   // namespace

TEST_F(MatchDataTest, TheProfileShowsThePlayerAsHeIs) {
    GetData<PlayerDB>().CupNum = 300;
    GetData<PlayerDB>().AutoChessCupNum = 40;
    GetData<PlayerDB>().NickName = "Anne";
    manager.Init();
    const Friend& self = manager.GetSelfData().Data;
    EXPECT_EQ(self.Nickname, "Anne");
    // The player has chosen no icon, so the table's one entry of each type is shown: 12 as avatar
    // and 101 as frame.
    EXPECT_EQ(self.Avatar, 12);
    EXPECT_EQ(self.AvatarFrame, 101);
    EXPECT_EQ(self.Cup, 300);
    EXPECT_EQ(self.Rank, 2);
    EXPECT_EQ(self.AutoChessCup, 40);
    // Comparing shared pointers compares addresses, so equal copies would fail here.
    EXPECT_EQ(self.DressHeros, deployed) << "the heroes themselves, no copies";
    EXPECT_EQ(self.V, "3.5.1");

    NetHooks::Ins().HeroAttributes = [](const HeroData& hero) {
        using Attributes = NetHooks::Attributes;
        return hero.Cid == 501001 ? std::optional(Attributes{{3, 120.5f}, {17, 8}}) : std::nullopt;
    };
    // Attributes are gathered first and put into the profile by the refresh after it. The hook
    // knows nothing of 501002, which becomes null in the text, and the whole number 8 is written
    // as 8.0.
    manager.UpdateHerosAttr();
    manager.RefreshSelfData();
    EXPECT_EQ(self.MatchAttr, R"({"501001":{"3":120.5,"17":8.0},"501002":null})");
}

TEST_F(MatchDataTest, KeepsTheLastOpponentWhenASearchFails) {
    Save("ben", R"({"Nickname":"Ben","Cup":280,"DressHeros":[{"Cid":501001,"Lv":5}],"MatchAttr":"{\"501001\":{}}"})");
    game.Wait(manager.MatchServerData());
    // The cups are still at their start value, which gives rank 1. Ben is saved already, so it is
    // the rank that keeps him from being found.
    EXPECT_EQ(manager.OpponentData(), nullptr) << "nobody is looked for at this rank";

    GetData<PlayerDB>().CupNum = 300;
    game.Wait(manager.MatchServerData());
    ASSERT_NE(manager.OpponentData(), nullptr);
    EXPECT_EQ(manager.OpponentData()->uname, "Ben");

    // The failed search is logged and does not throw, and the opponent found before stays.
    game.server->Misbehave({.What = Fault::Kind::Instead});
    ExpectLog("the server answered 500");
    game.Wait(manager.MatchServerData());
    EXPECT_EQ(manager.OpponentData()->uname, "Ben");

    engine::CancelSource closed;
    // The search is cancelled while it runs and must be done at once, without another frame.
    engine::Task<> search = manager.MatchServerData(closed);
    closed.Cancel();
    EXPECT_TRUE(search.IsDone());
    EXPECT_EQ(manager.OpponentData()->uname, "Ben");
    manager.Clear();
    EXPECT_EQ(manager.OpponentData(), nullptr);
}

TEST_F(MatchDataTest, TakesNothingUnreadableFromOthers) {
    GetData<PlayerDB>().CupNum = 300;
    const auto answer = [&](const char* data) {
        game.server->Behave();
        game.server->Misbehave({.What = Fault::Kind::Instead,
                                .Status = 200,
                                .Body = std::string(R"({"status":"success","data":)") + data + "}"});
    };
    // Text that breaks off, a list instead of an object, and an object whose value is a plain
    // number. In all three cases the attributes become empty while the opponent himself is kept.
    // The last has escaped quotes because it is placed inside a JSON string.
    for (const char* attributes : {"{broken", "[1]", R"({\"501001\":5})"}) {
        answer(
            (R"({"uname":"Ben","dress_heros":[null,{"Cid":501001}],"match_attr":")" + std::string(attributes) + "\"}")
                .c_str());
        game.Wait(manager.MatchServerData());
        EXPECT_EQ(manager.OpponentData()->match_attr, "") << attributes;
        // The null in the list of heroes is dropped, which leaves one of two.
        EXPECT_EQ(manager.OpponentData()->dress_heros.size(), 1u);
    }
    answer("{}");
    game.Wait(manager.MatchServerData());
    EXPECT_TRUE(manager.OpponentData()->dress_heros.empty());
    answer("null");
    ExpectLog("no object");
    game.Wait(manager.MatchServerData());

    // A chess search also sets the opponent, to the first of its list. An empty list clears him,
    // unlike a search that fails.
    answer(R"({"list":[{"uname":"Cat","dress_heros":null,"match_attr":"no"}]})");
    EXPECT_EQ(game.Wait(manager.ChessMatchServerData()).at(0).match_attr, "");
    EXPECT_EQ(manager.OpponentData()->uname, "Cat");
    answer(R"({"list":[]})");
    EXPECT_TRUE(game.Wait(manager.ChessMatchServerData()).empty());
    EXPECT_EQ(manager.OpponentData(), nullptr);
}

TEST_F(MatchDataTest, DevelopersFightThemselves) {
    NetHooks::Ins().IsMatchingSelf = [] { return true; };
    GetData<PlayerDB>().NickName = "Anne";
    // The server gives no answer at all, so this opponent has to come from the player's own data.
    game.server->Misbehave({.What = Fault::Kind::Silent});
    game.Wait(manager.MatchServerData());
    EXPECT_TRUE(manager.OpponentData()->isSelf);
    EXPECT_EQ(manager.OpponentData()->uname, "Anne");
    EXPECT_EQ(manager.OpponentData()->dress_heros, deployed);

    EXPECT_EQ(manager.HatchMonsterType, nullptr);
    manager.RefreshHatchMonsterType();
    // The weights are 0, 5 and 0, so the draw cannot end anywhere but at ID 2.
    EXPECT_EQ(manager.HatchMonsterType->ID, 2);
}
