/*
 * Starts the game against a test server that offers packs of tables, and checks which text a table
 * read gives afterwards. Offer writes a pack into the server's content folder and names it in the
 * start config, Start lets the game fetch config and pack, and Read shows whether a table comes
 * from a pack or is built in. The tests also cover damaged packs, an unpacking that was broken off
 * and the account's status.
 */
#include "engine/core/Callback.h"
#include "net/HotFixManager.h"

#include "engine/app/Device.h"
#include "engine/crypto/Digest.h"
#include "engine/storage/Files.h"
#include "framework/define/PlayerPrefsDefine.h"
#include "net/ServiceErrors.h"
#include "server/StartConfig.h"
#include "support/ExpectLog.h"
#include "support/OnlineGame.h"
#include "support/ZipFile.h"

#include <algorithm>
#include <cctype>

using engine::DevicePreferences;
using game::HotFixManager;
using server::Fault;
using server::StartConfig;
using server::Store;

namespace {

class HotFixTest : public testing::Test {
protected:
    void SetUp() override { game.Service<game::VersionUpdateService>(); }

    // Puts a pack on the server. Without a digest the right one is told.
    void Offer(int version, const std::vector<ZipEntry>& tables, std::string md5 = "") {
        std::filesystem::create_directories(game.folder / "server/content");
        const auto file = game.folder / "server/content/pack.zip";
        WriteZip(file, tables);
        // Built after the pack is written, since the digest is taken from the finished file. Every
        // offer overwrites the same pack.zip, so its address stays the same and version and digest
        // tell packs apart.
        StartConfig config;
        config.hot_fix = {
            {md5.empty() ? *engine::Md5OfFile(file) : md5, game.server->Address() + "/content/pack.zip", version}};
        Answer(config);
    }
    void Answer(const StartConfig& config) {
        game.server->Run([&](Store::Texts& texts) { SetStartConfig(texts, config); });
    }
    void Start() { game.Wait(HotFixManager::UpdateSysInitConfigAndHotFix()); }

    // ReadCsv throws when the packs have no such table. That is turned into a fixed text here, so
    // a test can compare both outcomes the same way.
    static std::string Read(const char* table) {
        try {
            return HotFixManager::ReadCsv(table);
        } catch (const std::runtime_error&) {
            return "built in";
        }
    }

    OnlineGame game;
};

}   // namespace

TEST_F(HotFixTest, APackReplacesBuiltInTables) {
    Offer(3, {{"Hero.bytes", "heroes 3"}, {"Skill.bytes", "skills 3"}});
    Start();
    EXPECT_EQ(Read("Hero.bytes"), "heroes 3");
    EXPECT_EQ(Read("Items.bytes"), "built in");
    EXPECT_EQ(HotFixManager::HotFixVersion(), 3);

    Offer(4, {{"Hero.bytes", "heroes 4"}});
    Start();
    EXPECT_EQ(Read("Hero.bytes"), "heroes 4");
    // Packs add up: version 4 has no Skill.bytes, so the one from version 3 stays.
    EXPECT_EQ(Read("Skill.bytes"), "skills 3");

    // It is there already, whatever the case of the digest.
    std::string md5 = *engine::Md5OfFile(game.folder / "server/content/pack.zip");
    std::ranges::transform(md5, md5.begin(), [](unsigned char c) { return char(std::toupper(c)); });
    // A download would fail from here on, so version 5 can be reached only if the equal digest
    // lets the game keep what it has.
    game.server->Misbehave({.What = Fault::Kind::Instead, .Path = "/content"});
    Offer(5, {{"Hero.bytes", "heroes 4"}}, md5);
    Start();
    EXPECT_EQ(HotFixManager::HotFixVersion(), 5);
    EXPECT_EQ(Read("Hero.bytes"), "heroes 4");

    // A pack belongs to the app version it was fetched for. With a new one and no pack on offer,
    // the tables and the version number both fall back.
    game::SaveParams::Ins().AppVer = "3.6.0";
    Answer({});
    Start();
    EXPECT_EQ(Read("Hero.bytes"), "built in") << "it was for the version before";
    EXPECT_EQ(HotFixManager::HotFixVersion(), 0);
}

TEST_F(HotFixTest, ABadPackLeavesTheBuiltInTables) {
    // The first part of a pair is both the log line to expect and the label of a failed check.
    // Every bad pack holds a Hero.bytes as well, so a pack taken in part would show up as "bad".
    const std::vector<std::pair<const char*, engine::Callback<void()>>> cases{
        {"damaged",
         [&] {
             Offer(4, {{"Hero.bytes", "bad"}}, std::string(32, '0'));
         }},
        {"unsafe entry",
         [&] {
             Offer(4, {{"Hero.bytes", "bad"}, {"../../Hero.bytes", "bad"}});
         }},
        {"unknown kind",
         [&] {
             Offer(4, {{"Hero.bytes", "bad"}, {"run.sh", "bad"}});
         }},
        {"answered 500",
         [&] {
             Offer(4, {{"Hero.bytes", "bad"}});
             // This fault is not taken back, which would also stop the good pack of a following
             // case. It therefore has to be the last.
             game.server->Misbehave({.What = Fault::Kind::Instead, .Path = "/content"});
         }},
    };
    for (const auto& [line, offer] : cases) {
        // Begins each case with a working pack, to show that a bad one also ends the use of the
        // tables fetched before.
        Offer(3, {{"Hero.bytes", "good"}});
        Start();
        ASSERT_EQ(Read("Hero.bytes"), "good") << line;
        offer();
        ExpectLog(line);
        Start();
        EXPECT_EQ(Read("Hero.bytes"), "built in") << line;
        EXPECT_EQ(HotFixManager::HotFixVersion(), 0) << line;
    }
    // The entry that climbs out of its folder must not have left a file outside it.
    EXPECT_FALSE(std::filesystem::exists(game.folder / "device/Hero.bytes"));
}

TEST_F(HotFixTest, APackThatWasBeingUnpackedWhenTheGameDiedIsFetchedAgain) {
    Offer(3, {{"Hero.bytes", "whole"}});
    const auto data = engine::Device::DataFolder();
    // Sets up what a broken-off run leaves behind: half a table in the pack folder, another in the
    // folder for new packs, and version 2 noted for this app version. Hero.bytes must be replaced
    // by the whole one, and the stray Skill.bytes must not be used.
    ASSERT_TRUE(engine::WriteFile(data / "hotfix/Hero.bytes", "half"));
    ASSERT_TRUE(engine::WriteFile(data / "hotfix.new/Skill.bytes", "half"));
    DevicePreferences().Set(game::PlayerPrefsDefine::HOTFIX_VERSION_FLAG, game::SaveParams::Ins().AppVer);
    DevicePreferences().Set(game::PlayerPrefsDefine::HOTFIX_VERSION_CODE, 2);
    Start();
    EXPECT_EQ(Read("Hero.bytes"), "whole");
    EXPECT_EQ(Read("Skill.bytes"), "built in");
    EXPECT_EQ(HotFixManager::HotFixVersion(), 3);
}

TEST_F(HotFixTest, TellsHowTheServerThinksOfTheAccount) {
    EXPECT_FALSE(HotFixManager::IsSysInitComplete());
    // Fails a single request. Start throws, yet the init counts as complete and the account's
    // status is Pass.
    game.server->Misbehave({.What = Fault::Kind::Instead, .Times = 1});
    EXPECT_THROW(Start(), game::ServerException);
    EXPECT_TRUE(HotFixManager::IsSysInitComplete());
    EXPECT_EQ(HotFixManager::GetUserDataStatus(), game::UserDataStatus::Pass);

    Offer(3, {{"Hero.bytes"}});
    // Replaces the config that Offer has just set but leaves its pack on the server. Because
    // need_upd is set, the pack is left alone.
    Answer({.need_upd = true, .snrw = true, .hot_fix = {{"00", game.server->Address() + "/content/pack.zip", 3}}});
    game.server->Run([](Store::Texts& texts) { server::SetAccountStatus(texts, "player7", 4); });
    Start();
    EXPECT_TRUE(HotFixManager::IsNeedUpdate());
    EXPECT_TRUE(HotFixManager::IsNeedSnrw());
    EXPECT_EQ(Read("Hero.bytes"), "built in") << "the game is too old for it";
    // Status 4 does not stop Start, but an ordinary request afterwards ends in the exception for
    // limited accounts.
    EXPECT_THROW(game.Wait(game.Service<game::ServiceBase>().Get("/mail/get")), game::LimitNetException);
}
