#include "framework/table/TableManager.h"

#include "engine/core/Log.h"
#include "support/ExpectLog.h"
#include "support/TestTables.h"
#include "tables/AllTables.h"

#include <gtest/gtest.h>

#include <map>

using namespace game;

namespace {

const char* const oneHero = "ID^HeroName\nint^string\n7^packaged\n";

struct Files {
    std::map<std::string, std::string> Packaged, HotFix;
    std::string DataKey = std::string(32, 'a');
    int Reads = 0;

    std::string Enciphered(const std::string& text, char key = 'a') {
        return CryptoUtility([key] { return std::string(32, key); }, std::string(16, 's')).Encrypt(text);
    }

    ReadBytes Read(const std::map<std::string, std::string>& files) {
        return [this, &files](const std::string& path) -> std::optional<std::string> {
            ++Reads;
            const auto found = files.find(path);
            return found == files.end() ? std::nullopt : std::optional(found->second);
        };
    }

    TableManager Manager() {
        return TableManager(Read(Packaged), Read(HotFix),
                            CryptoUtility([this] { return DataKey; }, std::string(16, 's')));
    }
};

std::string_view HeroName(TableManager& tables) { return tables.GetTableData<HeroCfg>(7)->HeroName; }

}   // namespace

TEST(TableManager, LoadsATableOnce) {
    Files files;
    files.Packaged["TableEncryption/Hero.bytes"] = files.Enciphered(oneHero);
    TableManager tables = files.Manager();
    EXPECT_EQ(&TableManager::Ins(), &tables);
    EXPECT_EQ(HeroName(tables), "packaged");
    const int reads = files.Reads;
    EXPECT_EQ(tables.GetTableData<HeroCfg>(8), nullptr);
    EXPECT_EQ(files.Reads, reads);
}

TEST(TableManager, ASoundHotFixFileReplacesThePackagedTable) {
    Files files;
    files.Packaged["TableEncryption/Hero.bytes"] = files.Enciphered(oneHero);
    const std::string broken = "ID^SkillID\n\n7^1;x\n";
    const std::pair<std::string, std::string_view> cases[] = {{files.Enciphered("ID^HeroName\n\n7^fixed\n"), "fixed"},
                                                              {"", "packaged"},
                                                              {"no cipher", "packaged"},
                                                              {files.Enciphered(oneHero, 'b'), "packaged"},
                                                              {files.Enciphered(broken), "packaged"}};
    for (const auto& [bytes, expected] : cases) {
        files.HotFix["Hero.bytes"] = bytes;
        TableManager tables = files.Manager();
        EXPECT_EQ(HeroName(tables), expected);
    }
}

TEST(TableManager, AMissingOrBrokenTableIsLoggedAndTriedAgain) {
    Files files;
    const std::pair<std::optional<std::string>, std::string> cases[] = {
        {std::nullopt, ""},
        {files.Enciphered(oneHero, 'b'),
         "TableEncryption/Hero.bytes: expected a table that was enciphered with this build's data key\n"},
        {files.Enciphered("ID^SkillID\n\n7^12;;3\n"),
         "TableEncryption/Hero.bytes:3: SkillID: expected a whole number, found \"\"\n"}};
    ExpectLog("Load table failed: Hero");
    ExpectLog("未加载名为:HeroCfg的表");
    for (const auto& [bytes, reason] : cases) {
        files.Packaged.clear();
        if (bytes) files.Packaged["TableEncryption/Hero.bytes"] = *bytes;
        TableManager tables = files.Manager();
        std::string lines;
        {
            const engine::LogListener listener(
                [&](engine::LogLevel, std::string_view line) { (lines += line) += '\n'; });
            EXPECT_EQ(tables.GetTableData<HeroCfg>(7), nullptr);
        }
        EXPECT_EQ(lines,
                  reason + "File not found! TableEncryption/Hero\nLoad table failed: Hero\n未加载名为:HeroCfg的表\n");

        files.Packaged["TableEncryption/Hero.bytes"] = files.Enciphered(oneHero);
        EXPECT_EQ(HeroName(tables), "packaged");
    }
}

TEST(TableManager, AnEmptyTableIsLogged) {
    Files files;
    files.Packaged["TableEncryption/Hero.bytes"] = files.Enciphered("ID^HeroName\nint^string\n");
    TableManager tables = files.Manager();
    ExpectLog("未加载名为:HeroCfg的表");
    EXPECT_EQ(tables.GetTableData<HeroCfg>(7), nullptr);
}

TEST(TableManager, TheFirstDataKeyStaysInForce) {
    Files files;
    files.Packaged["TableEncryption/Hero.bytes"] = files.Enciphered(oneHero);
    files.Packaged["TableEncryption/Items.bytes"] = files.Enciphered("ID^Sort\n\n1^5\n");
    TableManager tables = files.Manager();
    EXPECT_EQ(HeroName(tables), "packaged");
    files.DataKey = std::string(32, 'b');
    EXPECT_EQ(tables.GetTableData<ItemsCfg>(1)->Sort, 5);
}

TEST(TableManager, NeedsPackagedTables) {
    EXPECT_THROW(TableManager(nullptr, nullptr, CryptoUtility([] { return ""; }, "")), std::logic_error);
}

TEST(TableManager, EveryTableOfTheBuildLoads) {
    TestTables tables;
    ForEachTable([&]<class Row>() { EXPECT_TRUE(tables.GetTable<Row>()) << Row::Layout().TableName; });
}

TEST(TestTables, PutsATextInThePlaceOfATable) {
    TestTables tables{{"Hero", oneHero}};
    EXPECT_EQ(HeroName(tables), "packaged");
}
