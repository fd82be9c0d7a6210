/*
 * Drives the game's saving from end to end: blocks changed through GetData are written to a
 * database on the device and sent in batches to a test server. A test acts out several runs or
 * devices by ending one PlayerStore and starting the next on the same or another subfolder.
 * GetData and SaveParams are reached process-wide, so one PlayerStore ends before the next begins.
 * Time moves when a test calls Play, PlayUntil or Wait. What the device holds is read with
 * StoredIn, and what arrived at the server with Uploaded.
 */
#include "data/blocks/ChessData.h"
#include "data/blocks/PvPData.h"
#include "data/blocks/RedDotData.h"
#include "data/blocks/SeasonData.h"
#include "data/save/AppVersion.h"
#include "data/save/SaveFormat.h"
#include "data/save/SaveToServerFlag.h"
#include "engine/app/App.h"
#include "engine/app/AppState.h"
#include "engine/json/Json.h"
#include "engine/storage/Database.h"
#include "engine/storage/Preferences.h"
#include "framework/ZaveDedi.h"
#include "support/ChildProcess.h"
#include "support/ExpectLog.h"
#include "support/HttpPeer.h"
#include "support/PlayerStore.h"
#include "support/SaveServer.h"
#include "support/ServerProcess.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

#include <sys/resource.h>

using engine::Database;
using engine::Transaction;
using game::ChessData;
using game::GetData;
using game::LocalDataManager;
using game::PvPData;
using game::RedDotData;
using game::SeasonData;
using Tables = SaveServer::Tables;

namespace {

// Folder and server belong to the test and not to a start, so what one PlayerStore left behind is
// what the next one finds. Start calls server.Start each time, hence rows given to SetSaved before
// a start have to survive it.
class SavingTest : public testing::Test {
protected:
    // Starts the game as the start-up does.
    std::unique_ptr<PlayerStore> Start(const char* device = "phone", const char* user = "player7",
                                       const std::string& key = PlayerStore::DataKey) {
        // The order matters. The key is in place before InitDB opens the store, and a device that
        // has no data of its own takes the server's copy before the channel starts. Where
        // CheckDBExists is true, the load is skipped and the device's own rows stand.
        server.Start();
        auto player = std::make_unique<PlayerStore>(folder / device, server.Address(), user);
        game::SaveParams::Ins().DataKey = key;
        EXPECT_TRUE(player->store.InitDB());
        EXPECT_TRUE(player->store.CheckDBExists() || player->Wait(player->channel.LoadData()).Ok);
        player->channel.Start();
        return player;
    }

    // Writes rows as another run of the game would have left them.
    void PutRow(const char* device, const char* table, int ver, std::string row, const char* user = "player7") {
        // The row goes past the store and is kept exactly as given, so callers can plant an
        // encoded row, bare JSON or plain damage. Call it while no PlayerStore is alive. A failed
        // ASSERT leaves this helper, not the test.
        const auto database = Database::Open(folder / device, user);
        Transaction save(**database);
        ASSERT_TRUE(save.Put(table, ver, std::move(row)));
        ASSERT_TRUE(save.CommitNow());
    }
    // Encodes with the key that Start uses by default. A start with another key can't read such a
    // row.
    static std::string Row(const std::string& json) { return game::ToRow(json, PlayerStore::DataKey); }

    // Returns while a batch is on its way, which will fail. The next one can reach the server.
    void UploadInVain(PlayerStore& player) {
        // This peer records the request and gives no answer, and it ends with this function, so
        // the batch can't succeed. Host is set back before that, which lets the next request go to
        // the real server while the first is still open.
        const HttpPeer broken;
        game::SaveParams::Ins().Host = broken.Address("");
        EXPECT_TRUE(player.PlayUntil([&] { return !broken.Received().empty(); }));
        game::SaveParams::Ins().Host = server.Address();
    }

    // Looks at player7, the default user of Start, so uploads of another user don't show here.
    std::string Uploaded(const char* table) { return server.Saved("player7").Get(table); }

    TempFolder folder;
    SaveServer server;
};

// A table without a row gives the same empty text as a row with empty text; the tests use this to
// check that nothing was written.
std::string StoredIn(const PlayerStore& player, std::string_view table) {
    for (const game::SavedText& text : player.store.StoredTexts())
        if (text.Table == table) return text.Json;
    return "";
}

// The exact text of a SeasonData block whose JoinSeasonID is 7 and whose other fields have their
// defaults. It is compared as text, so a new field or another order of fields in the block needs a
// change here too.
constexpr const char* season7 =
    R"({"Name":"Season_DB","CompatibleVer":-1,"JoinSeasonID":7,"SeasonMaxCupNum":0,"Ver":0})";

}   // namespace

TEST_F(SavingTest, WritesTogetherASecondAfterTheFirstChange) {
    const auto player = Start();
    GetData<SeasonData>();
    player->Play(2);
    EXPECT_EQ(StoredIn(*player, "Season_DB"), "") << "a new block is no change";

    GetData<SeasonData>().JoinSeasonID = 7;
    // The delay of one second counts from the first change. At 0.9 s nothing is stored yet; at 1.1
    // s both blocks are, although the second change is then just 0.2 s old.
    player->Play(0.9);
    GetData<ChessData>().CurArenaId = 3;
    EXPECT_EQ(StoredIn(*player, "Season_DB"), "");
    player->Play(0.2);
    EXPECT_EQ(StoredIn(*player, "Season_DB"), season7);
    EXPECT_NE(StoredIn(*player, "Chess_DB"), "") << "what belongs together is written together";

    // Switching the store off holds changes back without losing them. Three seconds are well past
    // the delay, so once the store is on again, 0.1 s is enough for the write.
    player->store.SetEnabled(false);
    GetData<SeasonData>().JoinSeasonID = 8;
    player->Play(3);
    EXPECT_EQ(StoredIn(*player, "Season_DB"), season7) << "a fight runs";
    player->store.SetEnabled(true);
    player->Play(0.1);
    const std::string season8 = StoredIn(*player, "Season_DB");
    EXPECT_NE(season8, season7);

    // StopSave concerns this one block while the store stays enabled. The 9 is never written, and
    // the row with 8 remains.
    GetData<SeasonData>().StopSave();
    GetData<SeasonData>().JoinSeasonID = 9;
    player->Play(3);
    EXPECT_EQ(StoredIn(*player, "Season_DB"), season8);
}

TEST_F(SavingTest, AnotherDeviceGetsEverythingAndTheNextStartToo) {
    {
        const auto player = Start();
        GetData<SeasonData>().JoinSeasonID = 7;
        GetData<RedDotData>().RedDotFlag.Edit()["City/Mail"] = true;
        // Eight seconds leave time for the write and the upload. Both blocks must travel in one
        // batch, after which nothing is left to send.
        player->Play(8);
        EXPECT_EQ(server.Batches(), 1);
        EXPECT_FALSE(player->store.CheckSaving());
        GetData<SeasonData>().SeasonMaxCupNum = 40;
    }   // ends before the last change was written, let alone sent
    {
        // The 40 was set just before the first PlayerStore ended, so the end itself must have
        // written it. The server has not seen it, which is why CheckSaving is true right at this
        // start.
        const auto player = Start();
        EXPECT_EQ(GetData<SeasonData>().SeasonMaxCupNum, 40);
        EXPECT_TRUE(player->store.CheckSaving());
        player->channel.SaveAllToServer();
        EXPECT_TRUE(player->Wait(player->channel.SaveAndWait()));
    }
    // The tablet's folder is empty, so whatever is read from here on came from the server.
    const auto player = Start("tablet");
    EXPECT_EQ(GetData<SeasonData>().JoinSeasonID, 7);
    EXPECT_EQ(GetData<SeasonData>().SeasonMaxCupNum, 40);
    EXPECT_TRUE(GetData<RedDotData>().RedDotFlag->Get("City/Mail"));
    EXPECT_EQ(player->channel.ServerTime(), SaveServer::Now);
    EXPECT_EQ(player->Wait(player->channel.GetServerTime()), SaveServer::Now);
}

TEST_F(SavingTest, KeepsCountingTheServersTimeWhenItIsOutOfReach) {
    const auto player = Start();
    player->Wait(player->channel.GetServerTime());
    // The device's clock jumps by a billion, while the game plays for 100 seconds. Without a
    // server the answer must be the last known server time plus the time played, not the device's
    // time. The range of 95 to 115 leaves room for the failing request.
    engine::Clock::SetDeviceNow(SaveServer::Now + 1'000'000'000);
    player->Play(100);
    game::SaveParams::Ins().Host = "http://127.0.0.1:1";
    EXPECT_NEAR(double(player->Wait(player->channel.GetServerTime()) - SaveServer::Now), 105, 10);
}

TEST_F(SavingTest, KeepsWhatTheServerDidNotTake) {
    const auto player = Start();
    // With two refusals in a row, nothing has arrived after 8 seconds. The retries must then bring
    // both blocks, and Season_DB with the 7 set in the meantime, not the 6 of the refused batch.
    server.Refuse(500, 2);
    GetData<SeasonData>().JoinSeasonID = 6;
    GetData<ChessData>().CurArenaId = 3;
    player->Play(8);
    EXPECT_EQ(Uploaded("Season_DB"), "");
    GetData<SeasonData>().JoinSeasonID = 7;
    EXPECT_TRUE(player->PlayUntil([&] { return !player->store.CheckSaving(); }));
    EXPECT_EQ(Uploaded("Season_DB"), season7);
    EXPECT_EQ(Uploaded("Chess_DB"), StoredIn(*player, "Chess_DB"));

    // The server is emptied, and its refusal names the tables it wants. Season_DB has to be sent
    // again although it did not change, and a name that belongs to no block must do no harm.
    server.SetSaved("player7", {});
    server.Refuse(1004, 1, R"({"db_name":["Season_DB","Nothing"]})");
    GetData<ChessData>().CurArenaId = 4;
    // The first wait may end with the refusal. The second then covers the repeated batch.
    EXPECT_TRUE(player->Wait(player->channel.SaveAndWait()) || player->Wait(player->channel.SaveAndWait()));
    EXPECT_EQ(Uploaded("Season_DB"), season7);

    int exitCode = 0;
    // Records the code instead of ending the process, so that the test can look at what happens
    // afterwards.
    game::SaveParams::Ins().ExitApp = [&](int code) { exitCode = code; };
    server.Refuse(1003, 1);
    GetData<ChessData>().CurArenaId = 5;
    player->channel.SaveImmediately();
    player->PlayUntil([&] { return exitCode != 0; });
    EXPECT_EQ(exitCode, 1003);
    const int batches = server.Batches();
    GetData<ChessData>().CurArenaId = 6;
    player->Play(10);
    EXPECT_EQ(server.Batches(), batches) << "the game is told to end";
    EXPECT_TRUE(player->store.CheckSaving()) << "the next start sends it";
}

TEST_F(SavingTest, AFailedUploadBringsNothingOldBack) {
    const auto player = Start();
    GetData<SeasonData>().JoinSeasonID = 6;
    // A batch with the 6 is under way when the 7 is written to the device. When that batch fails,
    // its content has to be sent again, but the older 6 must not take the place of the 7.
    UploadInVain(*player);
    GetData<SeasonData>().JoinSeasonID = 7;
    ASSERT_TRUE(player->store.WriteNow());
    EXPECT_TRUE(player->PlayUntil([&] { return !player->store.CheckSaving(); }));
    EXPECT_EQ(Uploaded("Season_DB"), season7);
}

TEST_F(SavingTest, WhoQuitsDuringAnUploadSendsEverythingAtTheNextStart) {
    {
        const auto player = Start();
        GetData<SeasonData>().JoinSeasonID = 7;
        UploadInVain(*player);
        // The hooks run while the outcome of the first batch is unknown, so they send the block
        // again and the server gets it. It still counts as unsent afterwards: a late first batch
        // could overwrite newer data, and another upload at the next start settles that.
        engine::App::QuitHooks().Call();
        EXPECT_EQ(Uploaded("Season_DB"), season7);
    }
    EXPECT_TRUE(Start()->store.CheckSaving()) << "the first upload may still arrive";
}

TEST_F(SavingTest, ALoadReplacesAllOrNothing) {
    // The local row has number 3 and the server's copy will have 0, so a load that compared
    // numbers would keep the wrong one. Chess_DB exists on the device alone and must be gone after
    // a successful load.
    PutRow("phone", "Season_DB", 3, Row(R"({"JoinSeasonID":1,"Ver":3})"));
    PutRow("phone", "Chess_DB", 0, Row(R"({"CurArenaId":1,"Ver":0})"));
    // Lives outside the block below because SaveParams keeps a pointer to it, which the player may
    // use until its end.
    engine::Preferences preferences(folder / "preferences");
    preferences.Set("GAME_SETTING_LOAD_SERVER", "true");
    {
        const auto player = Start();
        game::SaveParams::Ins().Preferences = &preferences;
        // One good table and one broken one: the load fails as a whole. Until the load that
        // succeeds, the test calls no GetData, since LoadData refuses once blocks are in use.
        server.SetSaved("player7", {{"PvPSystem_DB", R"({"TrophyNum":5})"}, {"Season_DB", "{broken"}});
        EXPECT_FALSE(player->Wait(player->channel.LoadData()).Ok);
        server.SetSaved("player7", {{"PvPSystem_DB", R"({"TrophyNum":5})"}, {"Season_DB", season7}, {"ts1", "12"}});
        // The server now has good data but does not answer, so the load ends with the time-out
        // code 101. The device's rows and the request to load in the preferences must be as
        // before.
        server.SetSilent(true);
        const auto late = player->Wait(player->channel.LoadData());
        EXPECT_EQ(late.Code, 101);
        EXPECT_FALSE(late.Ok);
        EXPECT_EQ(StoredIn(*player, "Season_DB"), R"({"JoinSeasonID":1,"Ver":3})");
        EXPECT_EQ(preferences.GetText("GAME_SETTING_LOAD_SERVER"), "true");

        server.SetSilent(false);
        EXPECT_TRUE(player->Wait(player->channel.LoadData()).Ok) << "a time-out ends only its own request";
        EXPECT_EQ(preferences.GetText("GAME_SETTING_LOAD_SERVER"), "false");
        EXPECT_EQ(GetData<SeasonData>().JoinSeasonID, 7) << "also over a row with a higher number";
        EXPECT_EQ(GetData<PvPData>().TrophyNum, 5);
        EXPECT_EQ(StoredIn(*player, "Chess_DB"), "") << "the server does not have it";
        EXPECT_FALSE(player->Wait(player->channel.LoadData()).Ok) << "the data is in use";
    }
}

TEST_F(SavingTest, WhatCannotBeReadIsSetAsideAndTheServersCopyIsLeftAlone) {
    // Three ways to be unreadable: a row that can't be decoded, a decoded row whose JSON breaks
    // off, and whole JSON with a list where the field needs a number.
    for (const std::string& row : {std::string("damaged"), Row("{\"JoinSeasonID\":"), Row(R"({"JoinSeasonID":[]})")}) {
        server.SetSaved("player7", {{"Season_DB", season7}});
        PutRow("phone", "Chess_DB", 0, Row(R"({"CurArenaId":1,"Ver":0})"));
        PutRow("phone", "Season_DB", 0, row);
        // Two starts show that the mark on the table lasts. Both change Season_DB to 1, and
        // SaveAndWait succeeds without sending it, so the server keeps its 7. Chess_DB is saved as
        // usual, first with 0 and then with 1.
        for (int start = 0; start < 2; ++start) {
            const auto player = Start();
            GetData<SeasonData>().JoinSeasonID = 1;
            GetData<ChessData>().CurArenaId = start;
            EXPECT_TRUE(player->Wait(player->channel.SaveAndWait()));
            EXPECT_EQ(player->store.UnreadableTables(), std::set<std::string>{"Season_DB"});
            EXPECT_EQ(Uploaded("Season_DB"), season7);
        }
        const auto player = Start();
        // Fetches the unreadable tables alone. Season_DB goes from the local 1 to the server's 7,
        // while the readable Chess_DB keeps the device's value.
        EXPECT_TRUE(player->Wait(player->channel.LoadUnreadable()).Ok);
        EXPECT_EQ(GetData<SeasonData>().JoinSeasonID, 7);
        EXPECT_EQ(GetData<ChessData>().CurArenaId, 1) << "the device's own is newer";
        EXPECT_TRUE(player->store.UnreadableTables().empty());
    }
}

TEST_F(SavingTest, AStartWithAnotherKeyWipesNothing) {
    PutRow("phone", "Season_DB", 0, Row(season7));
    PutRow("phone", "Chess_DB", 0, Row(R"({"CurArenaId":1,"Ver":0})"));
    // Two wrong keys in a row, because the second start finds rows written under the first wrong
    // key and can't read them either. They must not displace what was set aside before.
    for (const char letter : {'b', 'c'}) {
        const auto player = Start("phone", "player7", std::string(32, letter));
        EXPECT_EQ(player->Wait(player->channel.LoadUnreadable()).Code, 1001);
        EXPECT_TRUE(player->store.HasLostData());
        GetData<SeasonData>().JoinSeasonID = 1;
    }
    // With the right key the rows set aside come back and win over the 1 that was set under the
    // wrong keys.
    const auto player = Start();
    EXPECT_EQ(GetData<SeasonData>().JoinSeasonID, 7);
    EXPECT_EQ(GetData<ChessData>().CurArenaId, 1);
    EXPECT_TRUE(player->store.UnreadableTables().empty());
    EXPECT_TRUE(player->store.CheckSaving()) << "the server gets it again";
}

TEST_F(SavingTest, WhenTheServersCopyFailsTooTheLocalBlockIsKeptAndUploaded) {
    const std::string unfit = R"({"JoinSeasonID":[]})";
    // The server's copy is useless in three ways, so neither side has a readable row. The only
    // good data is the block changed at the first start and written when that start ends.
    for (const std::string& onServer : {unfit, std::string("{broken"), std::string()}) {
        server.SetSaved("player7", {{"Season_DB", onServer}});
        PutRow("phone", "Season_DB", 0, Row(unfit));
        {
            const auto player = Start();
            GetData<SeasonData>().JoinSeasonID = 7;
        }
        {
            const auto player = Start();
            // The load counts as done although it brought nothing usable. The local 7 stays, may
            // now be uploaded and replaces the server's bad copy; from then on the table is no
            // longer unreadable.
            EXPECT_TRUE(player->Wait(player->channel.LoadUnreadable()).Ok);
            if (player->store.CheckSaving()) player->channel.SaveAllToServer();
            EXPECT_EQ(GetData<SeasonData>().JoinSeasonID, 7) << onServer;
            EXPECT_TRUE(player->store.HasLostData());
            EXPECT_TRUE(player->Wait(player->channel.SaveAndWait()));
            EXPECT_EQ(Uploaded("Season_DB"), season7);
        }
        EXPECT_TRUE(Start()->store.UnreadableTables().empty());
    }
}

TEST_F(SavingTest, AServerThatLostTheDataGetsAllOfItAgain) {
    const auto player = Start();
    GetData<SeasonData>().JoinSeasonID = 7;
    EXPECT_TRUE(player->Wait(player->channel.SaveAndWait()));
    server.SetSaved("player7", {});
    GetData<ChessData>().CurArenaId = 3;
    EXPECT_TRUE(player->Wait(player->channel.SaveAndWait()));
    EXPECT_EQ(Uploaded("Season_DB"), season7);
    // One batch for the season, one for the chess change and one more that brings Season_DB again,
    // although it did not change after the first.
    EXPECT_EQ(server.Batches(), 3);
}

TEST_F(SavingTest, WhatAFullDiskRefusesIsUploadedAndComesBackAtTheNextStart) {
    // A server in a process of its own, with its data in a separate folder, since the limit set
    // below counts for the whole process that sets it.
    const ServerProcess otherMachine(folder / "server");
    const auto playOnFullDisk = [&](std::string address, int season) {
        // Runs in a child because the file size limit and the signal handling would otherwise stay
        // in force for the tests that follow.
        return ChildProcess([&] {
                   PlayerStore player(folder / "phone", address);
                   EXPECT_TRUE(player.store.InitDB());
                   player.channel.Start();
                   // A write beyond the limit raises SIGXFSZ, which ends the process by default.
                   // Ignored, it becomes a failed write, as on a full disk. The store is opened
                   // before the limit of 0 applies.
                   std::signal(SIGXFSZ, SIG_IGN);
                   const rlimit limit{0, RLIM_INFINITY};
                   setrlimit(RLIMIT_FSIZE, &limit);
                   GetData<ChessData>().CurArenaId = 3;
                   player.Play(8);
                   // Changed right before the end, so the quit hooks are left to bring it to the
                   // server. The chess change had 8 seconds of play for that.
                   GetData<SeasonData>().JoinSeasonID = season;
                   engine::App::Quit();
                   engine::App::QuitHooks().Call();
                   return *engine::detail::appState->exitCode;
               })
            .Wait();
    };
    PutRow("phone", "Season_DB", 0, Row(season7));
    // The exit code tells whether the last change was lost: 1 when neither disk nor server took
    // it, 0 when the server did.
    EXPECT_EQ(playOnFullDisk("", 8), 1) << "nobody has it";
    EXPECT_EQ(playOnFullDisk(otherMachine.Address(), 9), 0);

    // The row with season 7 is still older than the server's copy, so at the first pass the device
    // must count as having no data and load. The second pass finds the loaded data on the device,
    // with the same values.
    for (const bool isLoaded : {false, true}) {
        PlayerStore player(folder / "phone", otherMachine.Address());
        EXPECT_TRUE(player.store.InitDB());
        ASSERT_EQ(player.store.CheckDBExists(), isLoaded);
        EXPECT_TRUE(isLoaded || player.Wait(player.channel.LoadData()).Ok);
        EXPECT_EQ(GetData<SeasonData>().JoinSeasonID, 9);
        EXPECT_EQ(GetData<ChessData>().CurArenaId, 3);
    }
}

TEST_F(SavingTest, QuittingDoesNotWaitLongForASilentServer) {
    HttpPeer silent;
    {
        PlayerStore player(folder / "phone", silent.Address(""));
        EXPECT_TRUE(player.store.InitDB());
        player.channel.Start();
        GetData<SeasonData>().JoinSeasonID = 7;
        // Real time is measured here, since the hooks block while they wait for an answer that
        // never comes.
        const auto begin = std::chrono::steady_clock::now();
        engine::App::QuitHooks().Call();
        EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(10));
    }
    EXPECT_TRUE(Start()->store.CheckSaving()) << "the next start sends it";
}

TEST_F(SavingTest, AFullDiskDelaysAChange) {
    server.SetSaved("player7", {{"Season_DB", season7}});
    const auto playOnFullDisk = [&] {
        std::signal(SIGXFSZ, SIG_IGN);
        PlayerStore player(folder / "phone");
        EXPECT_TRUE(player.store.InitDB());
        // The limit is 1 MiB and the changed key alone has 2 MiB, so the write can't succeed until
        // the limit is lifted. The hard limit stays infinite, or the process could not raise the
        // soft one again.
        rlimit limit{1 << 20, RLIM_INFINITY};
        setrlimit(RLIMIT_FSIZE, &limit);
        GetData<RedDotData>().RedDotFlag.Edit()[std::string(2 << 20, 'x')] = true;
        player.Play(20);
        // The change may wait in the block or be in a write that is under way. Asking for one of
        // the two alone could miss it in between.
        const auto isPending = [&] { return GetData<RedDotData>().CheckNeedSave() || player.store.IsWriting(); };
        EXPECT_TRUE(isPending());
        EXPECT_FALSE(player.Wait(player.channel.SaveAndWait())) << "an account with this change must not be deleted";
        limit.rlim_cur = RLIM_INFINITY;
        setrlimit(RLIMIT_FSIZE, &limit);
        EXPECT_TRUE(player.PlayUntil([&] { return !isPending(); }));
        // The parent does not see expectations that fail in the child, so the exit code carries
        // the result.
        return int(HasFailure());
    };
    EXPECT_EQ(ChildProcess(playOnFullDisk).Wait(), 0);
    const auto player = Start();
    EXPECT_EQ(GetData<RedDotData>().RedDotFlag->size(), 1u);
}

TEST_F(SavingTest, OnlyOnesOwnFolderIsOpenedAndDeleted) {
    {
        // Used as a path, this name leads from the device's folder back to that same folder, which
        // holds the data of all its users. Opening or deleting it must be refused, as must an
        // empty name and one with a slash.
        PlayerStore player(folder / "phone", "", "../phone");
        for (const char* user : {"../phone", "", "a/b"}) {
            ExpectLog("the player's data can't be opened");
            game::ZaveDedi::SetUID(user);
            EXPECT_FALSE(player.store.InitDB());
        }
        game::ZaveDedi::SetUID("player7");
        EXPECT_TRUE(player.store.InitDB()) << "a retry helps";
    }
    // Another user on the same device, whose data has to outlast the cleaning of player7.
    PutRow("phone", "Season_DB", 0, Row(season7), "sister");
    {
        const auto player = Start();
        GetData<SeasonData>().JoinSeasonID = 7;
        EXPECT_TRUE(player->Wait(player->channel.SaveAndWait()));
        EXPECT_TRUE(player->store.CleanLocalData());
    }
    EXPECT_EQ(Uploaded("Season_DB"), season7) << "nothing goes before the server has it";
    EXPECT_FALSE(Database::Exists(folder / "phone", "player7"));
    EXPECT_TRUE(Database::Exists(folder / "phone", "sister"));
}

TEST_F(SavingTest, TheFirstUserTakesOverTheOldFolder) {
    // The row is bare JSON, not encoded with the key, so the store has to accept both the old
    // folder and the old form.
    PutRow("phone", "Season_DB", 0, season7, "K4DBFILEV1");
    {
        const auto player = Start();
        EXPECT_FALSE(player->store.CheckDBExists());
        EXPECT_EQ(GetData<SeasonData>().JoinSeasonID, 7);
    }
    EXPECT_TRUE(Start()->store.CheckDBExists());
    // The default 0 shows that the old data went to the first user alone and is not handed to the
    // next one.
    const auto sister = Start("phone", "sister");
    EXPECT_EQ(GetData<SeasonData>().JoinSeasonID, 0);
}

TEST_F(SavingTest, RemembersTheVersionThatPlayedBefore) {
    EXPECT_EQ(Start()->store.GetSavedAppVer(), "");
    // Each pair has the version that runs and the one the start before it must have left. The
    // highest one is kept, cut to two parts: 3.1.9 does not replace 3.2, but 3.10.1 does, since
    // parts compare as numbers and 10 is more than 2.
    for (const auto& [running, before] :
         {std::pair("3.1.4", ""), {"3.2.0", "3.1"}, {"3.1.9", "3.2"}, {"3.10.1", "3.2"}}) {
        const auto player = Start();
        EXPECT_EQ(player->store.GetSavedAppVer(), before);
        player->store.SetAppVer(running);
    }
    EXPECT_EQ(Start()->store.GetSavedAppVer(), "3.10");
    // The earlier version comes first. An empty one counts as older than any, and one that can't
    // be read gives false and a log line.
    EXPECT_TRUE(game::IsNewVer("", "1.0"));
    EXPECT_FALSE(game::IsNewVer("2.0", "1.9"));
    ExpectLog("IsNewVer error:abc  1.0");
    EXPECT_FALSE(game::IsNewVer("abc", "1.0"));
}
