/*
 * Calls the network services against the test server and checks their answers, their errors and
 * what the server keeps. Tests put profiles, codes and raw texts straight into the server's store,
 * switch the acting player between calls and wait for each task to end. Faults set on the server
 * replace or cut off its answers until they are used up or taken back. The test of chess rivals
 * needs no server: it builds a world from small encrypted tables and asks it for points at chosen
 * times.
 */
#include "framework/ZaveDedi.h"
#include "net/ChessService.h"
#include "net/CombatMatchService.h"
#include "net/CrusadeService.h"
#include "net/FeedbackService.h"
#include "net/GiftCodeService.h"
#include "net/MailService.h"
#include "net/NetHooks.h"
#include "net/ServiceErrors.h"
#include "server/Feedback.h"
#include "server/GiftCodes.h"
#include "server/SaveChannel.h"
#include "support/ExpectLog.h"
#include "support/OnlineGame.h"

#include <fmt/format.h>

using namespace game;
using server::Fault;
using server::Store;

namespace {

// Start of the season in seconds. The rivals test adds days to it as multiples of 86'400.
constexpr int64_t season = 1767225600;

class GameServicesTest : public testing::Test {
protected:
    void PlayAs(const std::string& player) { ZaveDedi::SetUID(player); }

    // What the player's game saves about him.
    void Save(const std::string& player, int cup, int chessCup, int heroLevel) {
        // Doubled braces are fmt's way to write a single one. MatchAttr is JSON inside a JSON
        // string, hence its escaped quotes. The hero level fills both Cp and the hero's Lv.
        const std::string profile = fmt::format(
            R"({{"Data":{{"Id":null,"Nickname":"Captain {0}","Avatar":3,"AvatarFrame":21,"Cup":{1},"AutoChessCup":{2},)"
            R"("Cp":{3},"DressHeros":[{{"Uid":"h","Cid":501001,"Lv":{3},"CardDressedIndex":{{"0":4}}}}],)"
            R"("MatchAttr":"{{\"501001\":{{\"1\":120.5}}}}","V":"3.5.1"}},"Ver":0}})",
            player, cup, chessCup, heroLevel);
        game.server->Run([&](Store::Texts& texts) { WriteSaved(texts, player, {{"Self_DB", profile}}); });
    }

    // Gives 0 when the task succeeds and the server's code when it refuses. An exception of
    // another type passes through and fails the test.
    int ErrorOf(engine::Task<std::vector<Mail::Item>> task) {
        try {
            game.Wait(std::move(task));
            return 0;
        } catch (const ServerException& error) {
            return error.ErrorCode;
        }
    }

    // Columns are split by ^, lists by ; and lists of lists by |. The rank row has hero levels 5
    // and 6 and one monster level, 7, so a made-up player gets 2 + 1 = 3 fighters. Heroes 501 and
    // 502 weigh 1 and 503 weighs 0, while 601 is the one monster there is to draw.
    OnlineGame game{{{"AutoChessArea", "ID\nint\n1\n2\n3\n"},
                     {"AutoChessRank",
                      "ID^Rank^AIHeroLevel^AIMonsterLevel^AIRandomHeroWeight^AIRandomMonsterWeight\n"
                      "int^int^int[]^int[]^int[][]^int[][]\n"
                      "1^100^5;6^7^501;1|502;1|503;0^601;1\n"}}};
};

}   // namespace

TEST_F(GameServicesTest, FindsThePlayerWhoFitsBest) {
    auto& matching = game.Service<CombatMatchService>();
    CombatMatchService::Wish wish{"search1", 500, 7, 20, 1, 1000, 4.5f, 9};
    EXPECT_THROW(game.Wait(matching.Matching(wish)), ServerException) << "nobody else plays here";

    // The searching player himself has exactly the 500 cups wished for and must still not be
    // found. "strong" has them too, but his hero's level is 50.
    Save("player7", 500, 0, 5);
    Save("far", 100, 0, 5);
    Save("near", 480, 0, 5);
    Save("strong", 500, 0, 50);
    Save("season", 1500, 0, 5);
    std::map<std::string, int> found;
    // A new matchid makes every round a search of its own. Thirty of them must turn up both "near"
    // and "far" and nobody else.
    for (int i = 0; i < 30; ++i) {
        wish.matchid = std::to_string(i);
        ++found[game.Wait(matching.Matching(wish)).frid];
    }
    // The size has to be checked first, because reading found["near"] would add a missing name to
    // the map.
    EXPECT_EQ(found.size(), 2u);
    EXPECT_EQ(found["near"] + found["far"], 30);

    wish.type = 2;
    const OpponentMatchData opponent = game.Wait(matching.Matching(wish));
    EXPECT_EQ(opponent.frid, "season");
    EXPECT_EQ(opponent.uname, "Captain season");
    EXPECT_EQ(opponent.icon, 3);
    EXPECT_EQ(opponent.frame, 21);
    EXPECT_EQ(opponent.cup, 1500);
    // One layer of escaping is gone: the string saved inside the profile arrives as plain JSON
    // text.
    EXPECT_EQ(opponent.match_attr, R"({"501001":{"1":120.5}})");
    ASSERT_EQ(opponent.dress_heros.size(), 1u);
    EXPECT_EQ(opponent.dress_heros[0]->Cid, 501001);
    EXPECT_EQ(opponent.dress_heros[0]->CardDressedIndex.Get(0), 4);
}

TEST_F(GameServicesTest, AProfileThatCannotBeReadSpoilsNobodysSearch) {
    Save("far", 100, 0, 5);
    Save("near", 480, 0, 5);
    // Overwrites the better match with text that is no JSON. The search has to pass over it and
    // settle for "far" rather than fail.
    game.server->Run([](Store::Texts& texts) { WriteSaved(texts, "near", {{"Self_DB", "nonsense"}}); });
    auto& matching = game.Service<CombatMatchService>();
    for (int i = 0; i < 10; ++i) {
        const CombatMatchService::Wish wish{std::to_string(i), 500, 7, 20, 1, 1000, 4.5f, 9};
        EXPECT_EQ(game.Wait(matching.Matching(wish)).frid, "far");
    }
    EXPECT_EQ(game.Wait(matching.ChessMatching())[0].frid, "") << "no area was chosen";
}

TEST_F(GameServicesTest, FillsAChessRoundWithPeopleWhoAreMadeUp) {
    Save("ben", 0, 30, 9);
    auto& chess = game.Service<ChessService>();
    // An area belongs to the player who sets it, so ben has to be the acting player here. The
    // switch back makes him an opponent instead of the searcher.
    PlayAs("ben");
    game.Wait(chess.SetArea(2));
    PlayAs("player7");
    const auto opponents = game.Wait(game.Service<CombatMatchService>().ChessMatching());
    ASSERT_EQ(opponents.size(), 7u);
    EXPECT_EQ(opponents[0].frid, "ben");
    EXPECT_EQ(opponents[0].area, 2);
    // Ben is the one real candidate, so the other six are made up. Their areas must be among the
    // three IDs of the area table.
    for (size_t i = 1; i < opponents.size(); ++i) {
        EXPECT_TRUE(opponents[i].area >= 1 && opponents[i].area <= 3);
        ASSERT_EQ(opponents[i].dress_heros.size(), 3u) << "as many as there are levels";
        // The monster follows the two heroes, which must differ from each other.
        EXPECT_EQ(opponents[i].dress_heros[2]->Cid, 601);
        EXPECT_NE(opponents[i].dress_heros[0]->Cid, opponents[i].dress_heros[1]->Cid);
    }
}

TEST_F(GameServicesTest, AddsChessPointsOncePerBattle) {
    auto& chess = game.Service<ChessService>();
    Save("player7", 0, 0, 1);
    const int area = game.Wait(chess.GetArea());
    game.Wait(chess.SetArea(area));
    // 99 is not in the area table, so the server refuses it and the area set before stays.
    EXPECT_THROW(game.Wait(chess.SetArea(99)), ServerException);
    EXPECT_EQ(game.Wait(chess.GetRankList(season)).rank, 0) << "no battle yet";

    // The last argument names the battle. 30 points for battle 1001 count once even when sent
    // twice, then 12 for battle 1002 make 42. The next season starts its own sum with 5.
    EXPECT_EQ(game.Wait(chess.UpdGroup(season, 30, 1001)), std::pair(int64_t(30), 1));
    EXPECT_EQ(game.Wait(chess.UpdGroup(season, 30, 1001)), std::pair(int64_t(30), 1)) << "the same battle";
    EXPECT_EQ(game.Wait(chess.UpdGroup(season, 12, 1002)), std::pair(int64_t(42), 1));
    EXPECT_EQ(game.Wait(chess.UpdGroup(season + 1, 5, 1003)), std::pair(int64_t(5), 1)) << "another season";

    PlayAs("ben");
    EXPECT_NE(game.Wait(chess.GetArea()), area) << "it has fewer players";
    // Ben joins the same area against the advice, so that both players land on one list. Battle
    // 1001 counts for him as well, since battles are told apart for each player separately.
    game.Wait(chess.SetArea(area));
    EXPECT_EQ(game.Wait(chess.UpdGroup(season, 50, 1001)), std::pair(int64_t(50), 1));
    PlayAs("player7");
    const ChessService::RankList list = game.Wait(chess.GetRankList(season));
    EXPECT_EQ(list.rank_value, 42);
    // Ben's 50 points stand before these 42, and the area's own value is their sum, 92.
    EXPECT_EQ(list.rank, 2);
    ASSERT_EQ(list.rank_list.size(), 2u);
    EXPECT_EQ(list.rank_list[1].name, "Captain player7");
    EXPECT_EQ(list.rank_list[1].v, "3.5.1");
    ASSERT_EQ(list.area_rank_list.size(), 3u);
    EXPECT_EQ(list.area_rank_list[0].area, area);
    EXPECT_EQ(list.area_rank_list[0].rank_value, 92);
}

TEST(ChessRivals, ScoreUntilTheSeasonEndsAndLeaveTheTopToKeenPlayers) {
    const std::map<std::string, std::string> tables = {
        {"AutoChessArea", "ID\nint\n1\n2\n"},
        {"AutoChessRank", "ID^Rank^WinTrophy\nint^int^int[]\n1^100^30;20;10\n"},
        {"AutoChessSeason", "ID^StartTime^EndTime\nint^string^int\n1^202601010800^28\n"}};
    const CryptoUtility crypto([] { return OnlineGame::DataKey; }, "0123456789abcdef");
    // Serves a table by its file name without folder and ending. A table that is not listed above
    // comes back with an ID column and no rows, so whatever else the world reads is empty rather
    // than missing. The text is encrypted because the reader gets the same crypto to undo it.
    const auto read = [&](const std::string& path) -> std::optional<std::string> {
        const auto text = tables.find(std::filesystem::path(path).stem());
        return CryptoUtility(crypto).Encrypt(text == tables.end() ? "ID\nint\n" : text->second);
    };
    server::World world(std::make_unique<TableReader>(read, ReadBytes(), crypto));
    // Points by rival name at a given day of the season. Boards can be compared whole because the
    // map sorts by name.
    const auto board = [&world](int area, int64_t day) {
        std::map<std::string, int64_t> points;
        for (const server::Rival& rival : world.Rivals(area, season, season + day * 86'400))
            points[rival.Name] = rival.Points;
        return points;
    };

    EXPECT_TRUE(board(1, 0).empty());
    const auto atEnd = board(1, 28);
    // Halfway through, every rival on the board must still have points to win. A name that is
    // missing at the end makes at() throw, so rivals may not disappear either.
    for (const auto& [name, points] : board(1, 14)) EXPECT_LT(points, atEnd.at(name)) << name;
    EXPECT_EQ(board(1, 400), atEnd) << "whoever comes back late gets the same place";
    EXPECT_NE(board(2, 28), atEnd);
    EXPECT_TRUE(board(3, 28).empty()) << "no such area";
    EXPECT_TRUE(world.Rivals(1, season - 86'400, season).empty()) << "no such season";

    // Place of a player who won 24 points in each game: one more than the number of rivals above
    // him. One game gives 24 points and a place behind 50, 28 games give 672 and a place from 3 to
    // 10, and 112 games give 2688 and the first place.
    const auto placeAfter = [&atEnd](int games) {
        constexpr int pointsPerGame = 24;   // a little above the average
        return 1 +
               std::ranges::count_if(atEnd, [=](const auto& rival) { return rival.second > games * pointsPerGame; });
    };
    EXPECT_GT(placeAfter(1), 50);
    EXPECT_GT(placeAfter(28), 2);
    EXPECT_LE(placeAfter(28), 10);
    EXPECT_EQ(placeAfter(4 * 28), 1);
}

TEST_F(GameServicesTest, KeepsMailsUntilTheyAreDeleted) {
    auto& mails = game.Service<MailService>();
    Save("ben", 0, 0, 1);
    LocalMail letter{int(engine::Clock::DeviceNow()),
                     int(engine::Clock::DeviceNow()) + 1000,
                     "Title",
                     "Text|1|2",
                     {{100001, 5}},
                     true};
    EXPECT_TRUE(game.Wait(mails.SendLocalMail("ben", letter)));
    EXPECT_TRUE(game.Wait(mails.SendLocalMail("ben", letter))) << "the same one";
    EXPECT_FALSE(game.Wait(mails.SendLocalMail("nobody", letter)));
    // Makes the mail end before it was sent. Sending still reports success, although ben will not
    // find it.
    letter.valid_ts = letter.ts - 1;
    EXPECT_TRUE(game.Wait(mails.SendLocalMail("ben", letter))) << "gone already";

    EXPECT_TRUE(game.Wait(mails.GetMails("en"))->empty()) << "they are for somebody else";
    PlayAs("ben");
    const auto received = game.Wait(mails.GetMails("en"));
    // Three sends were accepted but one mail is left: the repeat added none and the expired one is
    // not listed.
    ASSERT_EQ(received->size(), 1u);
    const Mail& mail = received->front();
    EXPECT_EQ(mail.mail_id, "676a81c3e1cd7e6a300ddf55");
    EXPECT_EQ(mail.cap, "Title");
    EXPECT_EQ(mail.items[0].item_num, 5);
    EXPECT_TRUE(mail.can_del);

    // Taking the award twice must give the same answer both times. An unknown id fails in its own
    // entry with reason 104 and does not spoil the one beside it.
    for (int time = 0; time < 2; ++time) {
        const auto awarded = game.Wait(mails.AwardMail({mail.unique_id, "unknown"}));
        ASSERT_EQ(awarded->size(), 2u);
        EXPECT_TRUE(awarded->at(0).status);
        EXPECT_FALSE(awarded->at(1).status);
        EXPECT_EQ(awarded->at(1).fail_reason, 104);
    }
    EXPECT_EQ(game.Wait(mails.GetMails("en"))->at(0).status, 2);
    PlayAs("player7");
    EXPECT_FALSE(game.Wait(mails.DelMail({mail.unique_id}))->at(0).status) << "of somebody else";
    PlayAs("ben");
    // Deleting a mail that is gone already counts as success, so a repeated request does no harm.
    for (int time = 0; time < 2; ++time) EXPECT_TRUE(game.Wait(mails.DelMail({mail.unique_id}))->at(0).status);
    EXPECT_TRUE(game.Wait(mails.GetMails("en"))->empty());
    EXPECT_TRUE(game.Wait(mails.DelMail({}))->empty());
}

TEST_F(GameServicesTest, TellsThePlayerWhenAMailCannotLeave) {
    auto& mails = game.Service<MailService>();
    std::string tip;
    NetHooks::Ins().ShowTip = [&](const std::string& key) { tip = key; };
    // A refusal by the server shows no tip, while the 500 below does, though SendLocalMail returns
    // false in both cases.
    EXPECT_FALSE(game.Wait(mails.SendLocalMail("nobody", {})));
    EXPECT_EQ(tip, "") << "the server refused";
    game.server->Misbehave({.What = Fault::Kind::Instead, .Status = 500});
    EXPECT_FALSE(game.Wait(mails.SendLocalMail("nobody", {})));
    EXPECT_EQ(tip, "NETWORK_PROMPT_NET_ERROR");

    EXPECT_FALSE(game.Wait(mails.GetMails("en")));
    // The fault has to be taken back first, or the negative amount below would fail because of the
    // 500 and prove nothing.
    game.server->Behave();
    Save("ben", 0, 0, 1);
    LocalMail theft;
    theft.items = {{100001, -5}};
    EXPECT_FALSE(game.Wait(mails.SendLocalMail("ben", theft)));
    game.server->Misbehave({.What = Fault::Kind::Instead, .Status = 200, .Body = R"({"status":"success","data":{}})"});
    EXPECT_FALSE(game.Wait(mails.GetMails("en"))) << "no list is not an empty one";
}

TEST_F(GameServicesTest, NamesTheRewardsOfAGiftCodeAlsoWhenAnAnswerWasLost) {
    auto& codes = game.Service<GiftCodeService>();
    // The space, the & and the é must reach the server unchanged, so the code also tests how the
    // request is encoded.
    game.server->Run([](Store::Texts& texts) { server::SetGiftCode(texts, "AHOY 7&é", {{100001, 50}, {100002, 3}}); });
    EXPECT_EQ(ErrorOf(codes.Verify("AHOY")), 70002);
    EXPECT_EQ(ErrorOf(codes.Verify("AHOY 7&é/player7")), 70002);

    // The first answer breaks off, so Verify has to ask again. The repeat must name both rewards
    // instead of saying that the code is used up.
    game.server->Misbehave({.What = Fault::Kind::CutOff, .Times = 1});
    const auto items = game.Wait(codes.Verify("AHOY 7&é"));
    ASSERT_EQ(items.size(), 2u);
    EXPECT_EQ(items[0].item_id, 100001);
    EXPECT_EQ(items[1].item_num, 3);
    PlayAs("ben");
    // Using a code is remembered per player: ben can still take what player7 has taken.
    EXPECT_EQ(ErrorOf(codes.Verify("AHOY 7&é")), 0);
}

TEST_F(GameServicesTest, KeepsFeedbackOfAnyLength) {
    const std::string text(10'000, '?');
    game.Wait(game.Service<FeedbackService>().Report(text, "ann@example.org"));
    std::vector<server::Feedback> kept;
    game.server->Run([&](const Store::Texts& texts) { kept = server::ReadFeedback(texts); });
    ASSERT_EQ(kept.size(), 1u);
    EXPECT_EQ(kept[0].Text, text);
    EXPECT_EQ(kept[0].Contact, "ann@example.org");
}

TEST_F(GameServicesTest, ReadsTheBoardOfACrusade) {
    auto& crusade = game.Service<CrusadeService>();
    // Takes back the answer set before, so that one fault at a time is in force, and sets the new
    // one for the crusade's path alone.
    const auto answer = [&](const char* status, const char* data) {
        game.server->Behave();
        game.server->Misbehave({.What = Fault::Kind::Instead,
                                .Path = "/api/dkRank",
                                .Status = 200,
                                .Body = fmt::format(R"({{"status":"{}","data":{}}})", status, data)});
    };
    answer("success", R"({"group":"g7","group_level":2})");
    EXPECT_EQ(game.Wait(crusade.GetGroup("t", 5))->group, "g7");
    // A rank that is no number is logged and read as 0, while the rank_value beside it is kept.
    answer("success", R"({"rank_value":30,"rank":"?"})");
    ExpectLog("rank");
    CrusadeService::Score score;
    score.group = "g7";
    EXPECT_EQ(game.Wait(crusade.UpdGroup(score)), std::pair(int64_t(30), 0));
    // The first entry has no rank and must still be kept, or Ben would not be at index 1.
    answer("success", R"({"on_rank":true,"rank":2,"rank_list":[{"name":"Ann"},{"name":"Ben","rank":2}]})");
    EXPECT_EQ(game.Wait(crusade.GetRankList("g7", "t"))->rank_list.at(1).name, "Ben");
    // This answer stays in force for two calls. GetRankList throws the refusal to its caller,
    // while GetGroup logs it and returns nothing. ClearUserData, further down, also just logs.
    answer("fail", R"({"error_code":9,"error":"closed"})");
    EXPECT_THROW(game.Wait(crusade.GetRankList("g7", "t")), ServerException);
    ExpectLog("closed");
    EXPECT_FALSE(game.Wait(crusade.GetGroup("t", 5)));
    answer("fail", R"({"error_code":9,"error":"not for players"})");
    ExpectLog("not for players");
    game.Wait(crusade.ClearUserData());
}
