#include "data/blocks/ChessData.h"
#include "data/blocks/SeasonData.h"
#include "data/hero/HeroSystemData.h"
#include "data/player/SettingManager.h"
#include "data/save/LocalDataManager.h"
#include "data/save/SaveFormat.h"
#include "engine/app/App.h"
#include "engine/app/QuitSignals.h"
#include "engine/storage/Database.h"
#include "engine/storage/Files.h"
#include "engine/storage/FolderLock.h"
#include "engine/ui/UiComponent.h"
#include "framework/language/LanguageManager.h"
#include "framework/window/NetworkPromptWindow.h"
#include "net/ServiceConstant.h"
#include "server/SaveChannel.h"
#include "support/ChildProcess.h"
#include "support/ExpectLog.h"
#include "support/GameDriver.h"
#include "support/TempFolder.h"
#include "ui_common/dialogs/ConfirmDialogWindow.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <fstream>

// The accidents of a real machine, met by the whole game.

using namespace game;
using namespace std::chrono_literals;
namespace fs = std::filesystem;

namespace {

class Mishaps : public testing::Test {
protected:
    // Plays until the player has something to lose, and quits.
    void PlayFirst() {
        GameDriver game(device.Path());
        game.EnterCity();
        GetData<SeasonData>().SeasonMaxCupNum = 777;
    }

    server::SavedTables OnServer() {
        server::SavedTables tables;
        server::Store(serverFolder).Run([&](const server::Store::Texts& texts) { tables = ReadSaved(texts, "abc"); });
        return tables;
    }

    static void ExpectNotice(GameDriver& game, std::string_view key, LanguageEnum language = LanguageEnum::English) {
        ASSERT_TRUE(game.WaitFor<ConfirmDialogPresenter>());
        game.Step(0.5s);
        const std::string text = LanguageManager::Ins().GetString(key, language);
        const std::string shown(
            game.Find<ConfirmDialogPresenter>()->View().Content()->Get("confirm/title_content").Title());
        EXPECT_TRUE(shown.starts_with(text.substr(0, text.find("{0}")))) << shown;
        EXPECT_FALSE(game.Find<NetworkPromptWinPresenter>());
    }
    static void Confirm(GameDriver& game) {
        game.Tap("ConfirmDialogWin/btn_confirm");
        game.Step(1s);
    }

    TempFolder device;
    const fs::path playerFolder = device / "data/abc", serverFolder = device / "shared/server";
};

// No file can be written to while it lives, but empty ones can be created.
class FullDisk {
public:
    FullDisk() : _handler(std::signal(SIGXFSZ, SIG_IGN)) { Limit(0); }
    ~FullDisk() {
        Limit(RLIM_INFINITY);
        std::signal(SIGXFSZ, _handler);
    }

private:
    static void Limit(rlim_t bytes) {
        const rlimit limit{bytes, RLIM_INFINITY};
        setrlimit(RLIMIT_FSIZE, &limit);
    }

    sighandler_t _handler;
};

}   // namespace

TEST_F(Mishaps, ASecondCopySaysSoInThePlayersLanguageAndEnds) {
    {
        GameDriver game(device.Path());
        game.EnterCity();
        SettingManager::Ins().SetLanguageType(LanguageEnum::Thai);
        EXPECT_EQ(engine::FolderLock(device / "data", engine::FolderLock::Wait::No).GetState(),
                  engine::FolderLock::State::HeldByAnother);
    }
    const engine::FolderLock firstCopy(device / "data", engine::FolderLock::Wait::No);
    const std::string saved = *engine::ReadFile(playerFolder / "data.mdb");
    {
        testing::internal::CaptureStderr();
        GameDriver game(device.Path());
        ExpectNotice(game, "SAVE_ALREADY_RUNNING", LanguageEnum::Thai);
        game.Step(11s);
        EXPECT_TRUE(engine::App::IsQuitting());
        const std::string sentence = LanguageManager::Ins().GetString("SAVE_ALREADY_RUNNING", LanguageEnum::Thai);
        EXPECT_NE(testing::internal::GetCapturedStderr().find("\n" + sentence + "\n"), std::string::npos);
    }
    EXPECT_TRUE(*engine::ReadFile(playerFolder / "data.mdb") == saved);
    GameDriver(device.Path(), "sister").EnterCity();
}

TEST_F(Mishaps, ADamagedSaveComesBackFromTheServer) {
    PlayFirst();
    const fs::path file = playerFolder / "data.mdb";
    for (const int number : {1, 2}) {
        if (number == 1) fs::resize_file(file, 8192);
        if (number == 2) std::ofstream(file) << std::string(40'000, '\0');
        GameDriver game(device.Path());
        game.EnterCity();
        EXPECT_EQ(GetData<SeasonData>().SeasonMaxCupNum, 777);
        EXPECT_TRUE(fs::exists(playerFolder / ("damaged-" + std::to_string(number) + ".mdb")));
    }

    fs::resize_file(file, 8192);
    fs::remove_all(serverFolder);
    GameDriver game(device.Path());
    ExpectNotice(game, "SAVE_LOST");
}

TEST_F(Mishaps, AServerWithADamagedFileStartsEmptyAndGetsEverythingAgain) {
    PlayFirst();
    const size_t tables = OnServer().size();
    std::ofstream(serverFolder / "data.mdb") << std::string(40'000, 'x');
    {
        GameDriver game(device.Path());
        game.EnterCity();
    }
    EXPECT_TRUE(fs::exists(serverFolder / "damaged-1.mdb"));
    EXPECT_NE(OnServer().Get("Season_DB").find("777"), std::string::npos);
    EXPECT_GE(OnServer().size() + 1, tables) << "all but the flag";
}

TEST_F(Mishaps, AFolderThatCannotBeOpenedIsTriedAgainWithoutALimit) {
    PlayFirst();
    for (const fs::path& folder : {playerFolder, serverFolder, playerFolder.parent_path()}) {
        fs::rename(folder, device / "away");
        std::ofstream(folder) << "in the way";
        ExpectLog(folder == serverFolder ? "the built-in server can't start" : "the player's data can't be opened");
        GameDriver game(device.Path());
        for (int attempt = 0; attempt < 4; ++attempt) {
            ExpectNotice(game, "SAVE_CANNOT_OPEN");
            Confirm(game);
        }
        fs::remove(folder);
        fs::rename(device / "away", folder);
        Confirm(game);
        game.EnterCity();
        EXPECT_EQ(GetData<SeasonData>().SeasonMaxCupNum, 777);
    }
    EXPECT_FALSE(fs::exists("abc")) << "in the current directory";
}

TEST_F(Mishaps, AServerCopyThatCannotBeReadIsNoNetworkError) {
    GameDriver game;
    game.Server().Misbehave({.What = server::Fault::Kind::Instead,
                             .Path = "/api/data/loadData",
                             .Times = 1,
                             .Status = 200,
                             .Body = R"({"code":0,"message":"","data":"enciphered with another key"})"});
    ExpectNotice(game, "SAVE_SERVER_UNREADABLE");
    Confirm(game);
    game.EnterCity();
}

TEST_F(Mishaps, ANullInAMapIsDropped) {
    std::string key;
    {
        GameDriver game(device.Path());
        game.EnterCity();
        key = ServiceConstant::DataKey();
    }
    {
        const auto database = engine::Database::Open(device / "data", "abc");
        engine::Transaction save(**database);
        const int ver = save.Keys("HeroSystem_DB")->back();
        std::string text = *FromRow(**save.Get("HeroSystem_DB", ver), key);
        const std::string start = R"("AllHeros":{)";
        text.insert(text.find(start) + start.size(), R"("1":null,)");
        ASSERT_TRUE(save.Put("HeroSystem_DB", ver, ToRow(text, key)));
        ASSERT_TRUE(save.CommitNow());
    }
    GameDriver game(device.Path());
    game.EnterCity();
    EXPECT_FALSE(GetData<HeroSystemData>().AllHeros->empty());
    EXPECT_FALSE(GetData<HeroSystemData>().AllHeros->Find("1"));
}

TEST_F(Mishaps, AFullDiskIsToldAndWrittenToWhenThereIsRoom) {
    GameDriver game(device.Path());
    game.EnterCity();
    game.Server().Misbehave({.What = server::Fault::Kind::Instead, .Path = "/api/data/saveData", .Status = 200});
    game.Step(2s);
    {
        const FullDisk full;
        GetData<SeasonData>().SeasonMaxCupNum = 777;
        game.WaitFor<ConfirmDialogPresenter>();
    }
    ExpectNotice(game, "SAVE_CANNOT_WRITE");
    game.WaitUntil([] { return !LocalDataManager::Ins().HasFailedWrite(); }, "the next attempt");
    EXPECT_FALSE(GetData<SeasonData>().CheckNeedSave());
}

TEST_F(Mishaps, ASignalQuitsWithTheLastWriteAndUpload) {
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
        ChildProcess program([&] {
            std::signal(signal, SIG_DFL);
            engine::CatchQuitSignals();
            GameDriver game(device.Path());
            game.EnterCity();
            GetData<ChessData>().CurArenaId = signal;
            raise(signal);
            game.Frame();
            return engine::App::IsQuitting() ? 0 : 1;
        });
        EXPECT_EQ(program.Wait(), 0);
        EXPECT_NE(OnServer().Get("Chess_DB").find("\"CurArenaId\":" + std::to_string(signal) + ","), std::string::npos);
    }
}
