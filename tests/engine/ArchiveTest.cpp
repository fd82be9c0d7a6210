#include "engine/crypto/Archive.h"

#include "engine/storage/Files.h"
#include "support/TempFolder.h"
#include "support/ZipFile.h"

#include <gtest/gtest.h>

#include <map>

namespace {

namespace fs = std::filesystem;

std::map<std::string, std::string> FilesBelow(const fs::path& folder) {
    std::map<std::string, std::string> files;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file())
            files[entry.path().lexically_relative(folder).string()] = *engine::ReadFile(entry.path());
    return files;
}

class ArchiveTest : public testing::Test {
protected:
    void SetUp() override { ASSERT_TRUE(engine::WriteFile(folder / "hotfix/Hero.bytes", "old")); }

    TempFolder folder;
};

}   // namespace

TEST_F(ArchiveTest, ReplacesFilesAndKeepsTheOthers) {
    const fs::path pack = folder / "hotfix/hotfix.zip";
    WriteZip(pack, {{"Hero.bytes"}, {"sub/"}, {"sub/Skill.bytes", std::string(100'000, 's')}});
    ASSERT_TRUE(engine::WriteFile(folder / "hotfix/Old.bytes", "kept"));

    const auto result = engine::Unzip(pack, folder / "hotfix", ".bytes");
    ASSERT_TRUE(result) << result.Error();
    auto files = FilesBelow(folder.Path());
    EXPECT_EQ(files.erase("hotfix/hotfix.zip"), 1u);
    EXPECT_EQ(files, (std::map<std::string, std::string>{{"hotfix/Hero.bytes", "new"},
                                                         {"hotfix/Old.bytes", "kept"},
                                                         {"hotfix/sub/Skill.bytes", std::string(100'000, 's')}}));
}

TEST_F(ArchiveTest, RefusesTheWholeArchive) {
    const std::map<std::string, std::vector<ZipEntry>> cases{
        {"a way out", {{"Hero.bytes"}, {"../Out.bytes"}}},
        {"a way out further down", {{"Hero.bytes"}, {"sub/../../Out.bytes"}}},
        {"an absolute name", {{"Hero.bytes"}, {"/tmp/Out.bytes"}}},
        {"a link", {{"Hero.bytes"}, {"Link.bytes", "/etc/passwd", S_IFLNK}}},
        {"another kind of file", {{"Hero.bytes"}, {"run.sh"}}},
        {"too much", {{"Hero.bytes"}, {"Skill.bytes", std::string(998, 's')}}},
    };
    for (const auto& [name, entries] : cases) {
        WriteZip(folder / "pack.zip", entries);
        EXPECT_FALSE(engine::Unzip(folder / "pack.zip", folder / "hotfix", ".bytes", 1000)) << name;
        fs::remove(folder / "pack.zip");
        EXPECT_EQ(FilesBelow(folder.Path()), (std::map<std::string, std::string>{{"hotfix/Hero.bytes", "old"}}))
            << name;
    }
}

TEST_F(ArchiveTest, RefusesADamagedArchive) {
    WriteZip(folder / "pack.zip", {{"Hero.bytes", std::string(1000, 'x') + "a text that is packed"}});
    const std::string whole = *engine::ReadFile(folder / "pack.zip");
    std::string flipped = whole;
    flipped[45] ^= 0x10;
    for (const std::string& damaged : {flipped, whole.substr(0, whole.size() / 2), std::string()}) {
        ASSERT_TRUE(engine::WriteFile(folder / "pack.zip", damaged));
        EXPECT_FALSE(engine::Unzip(folder / "pack.zip", folder / "hotfix", ".bytes"));
    }
    EXPECT_FALSE(engine::Unzip(folder / "missing.zip", folder / "hotfix", ".bytes"));
    EXPECT_EQ(*engine::ReadFile(folder / "hotfix/Hero.bytes"), "old");
}
