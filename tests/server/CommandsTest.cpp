// r7_server as an operator uses it, while a server answers in the same folder.
#include "engine/json/Json.h"
#include "engine/storage/Files.h"
#include "framework/settings/BuildSettings.h"
#include "server/GameServer.h"
#include "server/SaveChannel.h"
#include "support/ServedTables.h"
#include "support/SignedClient.h"
#include "support/TempFolder.h"
#include "support/ZipFile.h"

#include <gtest/gtest.h>

namespace {

class CommandsTest : public testing::Test {
protected:
    void SetUp() override {
        server.Run([](server::Store::Texts& texts) { WriteSaved(texts, "ann", {{"Season_DB", "{}"}}); });
    }

    std::string Command(const std::string& words, const std::string& place = "server") const {
        const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "r7_server";
        return "\"" + program + "\" " + (folder / place).string() + " " + words + " 2>&1";
    }

    void ExpectRefusal(const std::string& words, const std::string& answer, const std::string& place = "server") {
        std::FILE* output = popen(Command(words, place).c_str(), "r");
        char line[200] = "";
        EXPECT_TRUE(std::fgets(line, sizeof line, output)) << words;
        EXPECT_EQ(line, answer + "\n") << words;
        EXPECT_NE(pclose(output), 0) << words;
    }

    // The command that offers a pack of these tables.
    std::string Tables(const std::string& name, const std::vector<ZipEntry>& tables) const {
        const std::string file = folder / (name + ".zip");
        WriteZip(file, tables);
        return "tables " + file + " 5 " + server.Address();
    }

    static constexpr int64_t tenDaysMs = 864'000'000;

    TempFolder folder;
    server::GameServer server{
        {.Folder = folder / "server", .DataKey = std::string(32, 'k'), .AppKey = "app_key_one", .NowMs = [] {
             return server::MachineNowMs() + tenDaysMs;
         }}};
    SignedClient ann{server.Address(), "ann", "app_key_one"};
};

}   // namespace

TEST_F(CommandsTest, WhatWouldComeToNothingIsRefused) {
    const std::string missing = "an argument is missing; see --help";
    const std::string hero = "501001 is a hero. Give his card, the ItemHeroID of Hero.csv";
    const std::string badCode = "a code has 1 to 64 bytes, and no \"/\"";
    const std::string advice = " is no table of this build. Zip files of " +
                               (game::BuildSettings::OfThisBuild().ContentFolder() / "TableEncryption").string() +
                               ", without the folder";
    const std::string items = Enciphered("ID\nint\n");
    ASSERT_TRUE(engine::WriteFile(folder / "empty.zip", "PK\5\6" + std::string(18, '\0')));
    const std::pair<std::string, std::string> cases[] = {
        {"gift", missing},
        {"mail ann Ahoy", missing},
        {"account ann", missing},
        {"tables", missing},
        {"gift HELLO", "a gift code needs an item"},
        {"gift HELLO 501001=1", hero},
        {"mail ann Ahoy Text 100001=5 501001=1", hero},
        {"gift HELLO 199999=1", "there is no item 199999"},
        {"gift HELLO 109999=50", "109999 is silver, which each battle counts anew"},
        {"gift HELLO 100008=1", "100008 is a ticket that nothing in the game takes"},
        {"gift HELLO 160113=1", "160113 is a fruit of a tree that no player has"},
        {"gift HELLO 1001001=3 1001002=2", "5 chests don't fit into 4 slots"},
        {"gift HELLO 100001=-5", "-5 of 100001 is no gift"},
        {"gift HELLO 100171=101", "the game uses each 100171 at once: 100 at most"},
        {"gift HELLO 103302=101", "the game uses each 103302 at once: 100 at most"},
        {"gift HELLO 1002001=101", "the game uses each 1002001 at once: 100 at most"},
        {"gift HELLO 100001=5 100001=7", "item 100001 is listed twice"},
        {"gift '' 100001=5", badCode},
        {"gift A/B 100001=5", badCode},
        {"gift " + std::string(65, 'A') + " 100001=5", badCode},
        {"mail ben Ahoy Text", "there is no player ben"},
        {"account ben 3", "there is no player ben"},
        {"account ann 5", "there is no status 5; see --help"},
        {"--port 70000", "there is no port 70000"},
        {"tables " + (folder / "empty.zip").string() + " 5 " + server.Address(), "the pack is empty"},
        {Tables("plain", {{"Items.bytes", "ID\nint\n"}}), "Items.bytes" + advice},
        {Tables("misspelt", {{"Item.bytes", items}}), "Item.bytes" + advice},
        {Tables("folder", {{"TableEncryption/Items.bytes", items}}), "TableEncryption" + advice},
    };
    for (const auto& [words, answer] : cases) ExpectRefusal(words, answer);
    EXPECT_FALSE(std::filesystem::exists(folder / "server/content")) << "nothing is offered";
    EXPECT_FALSE(std::filesystem::exists(folder / "server/tables.fresh"));

    ExpectRefusal("gift HELLO 100001=5", "no server has used " + (folder / "sever").string(), "sever");
    EXPECT_FALSE(std::filesystem::exists(folder / "sever"));
}

TEST_F(CommandsTest, ANewItemCanBeGivenWhileItsTablesAreOffered) {
    std::string items = TableText("Items");
    const size_t row = items.find("\n100001^");
    items.insert(row, items.substr(row, items.find('\n', row + 1) - row).replace(1, 6, "199999"));

    ExpectRefusal("gift HELLO 199999=1", "there is no item 199999");
    ASSERT_EQ(std::system(Command(Tables("new", {{"Items.bytes", Enciphered(items)}})).c_str()), 0);
    EXPECT_EQ(std::system(Command("gift HELLO 199999=1").c_str()), 0);
    ASSERT_EQ(std::system(Command(Tables("other", {{"Email.bytes", Enciphered("ID\nint\n")}})).c_str()), 0);
    ExpectRefusal("gift HELLO 199999=1", "there is no item 199999");
}

TEST_F(CommandsTest, EqualMailsAllArriveWithTheDateThatPlayersAreTold) {
    ASSERT_EQ(ann.Get("/api/data/time")->status, 200);
    for (int i = 0; i < 3; ++i) ASSERT_EQ(std::system(Command("mail ann Ahoy Text 100001=5 1001001=1").c_str()), 0);
    const auto reply = engine::ParseJson(ann.Get("/api/mail/get")->body).value();
    const engine::Json& mails = engine::Child(engine::Child(reply, "data"), "mail_list");
    ASSERT_EQ(mails.size(), 3u);
    EXPECT_NEAR(double(engine::Get<int64_t>(mails[0], "ts")), double(server::MachineNowMs() + tenDaysMs) / 1000, 60);
}

TEST_F(CommandsTest, WhoeverReadsFeedbackHoldsUpNobodyAndIsSafeFromIt) {
    const std::string text =
        "\x1b]0;title\x07\u009b31m Ahoy é\n" + std::string(200'000, 'x');   // more than a pipe holds
    ASSERT_EQ(ann.Post("/api/Feedback/report", {{"connect_us", text}, {"connect_email", "\x1b[2J"}})->status, 200);
    std::FILE* output = popen(Command("feedback").c_str(), "r");
    char line[200] = "";
    ASSERT_TRUE(std::fgets(line, sizeof line, output));
    EXPECT_TRUE(std::string(line).ends_with(" ann \uFFFD[2J\n")) << line;
    ASSERT_TRUE(std::fgets(line, sizeof line, output));
    EXPECT_STREQ(line, "\uFFFD]0;title\uFFFD\uFFFD31m Ahoy é\n");

    const httplib::Result answer = ann.Get("/api/mail/get");
    EXPECT_TRUE(answer && answer->status == 200) << "the rest is still unread";
    pclose(output);
}
