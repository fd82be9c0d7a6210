/*
 * Checks that files are written whole or not at all, and that Preferences built on a path give
 * back what an earlier object saved there. The tests work in a TempFolder, and a second
 * Preferences object on the same path stands for the next run.
 */
#include "engine/storage/Files.h"

#include "engine/storage/Preferences.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

using engine::Preferences;

namespace fs = std::filesystem;

TEST(Files, WriteReplacesTheWholeFileOrLeavesIt) {
    const TempFolder folder;
    const fs::path file = folder / "new/folder/file";
    EXPECT_FALSE(engine::ReadFile(file));
    // The length is given because the text holds a zero byte. Missing parent folders are made on
    // the way.
    ASSERT_TRUE(engine::WriteFile(file, std::string("a\0b", 3)));
    EXPECT_EQ(*engine::ReadFile(file), std::string("a\0b", 3));
    ASSERT_TRUE(engine::WriteFile(file, ""));
    // An empty file is a value, unlike the missing file above.
    EXPECT_EQ(*engine::ReadFile(file), "");

    EXPECT_FALSE(engine::ReadFile(folder.Path()));
    // A file can't serve as a parent folder, and a folder can't be replaced by a file; both must
    // fail without leaving a partial result.
    EXPECT_FALSE(engine::WriteFile(file / "below a file", "x"));
    EXPECT_FALSE(engine::WriteFile(folder / "new", "a folder has the name"));
    EXPECT_FALSE(fs::exists(folder / "new.new")) << "what could not be placed must not stay";
}

TEST(Preferences, KeepTheirKindsAcrossRuns) {
    const TempFolder folder;
    const fs::path file = folder / "settings/preferences.json";
    {
        Preferences preferences(file);
        preferences.Set("HOTFIX_VERSION_CODE", INT32_MIN);
        // The lone byte \xff isn't valid UTF-8 and comes back as the replacement character, bytes
        // ef bf bd.
        preferences.Set("GM_TEST_USERID", "海怪 \"7\"\n\xff");
        preferences.Set("register", 0);
        preferences.Set("gone", 1);
        preferences.Remove("gone");
        ASSERT_TRUE(preferences.Save());
        // Set changes memory alone: without another Save this is lost with the object.
        preferences.Set("unsaved", 1);
    }
    const Preferences preferences(file);
    EXPECT_EQ(preferences.GetInt("HOTFIX_VERSION_CODE"), INT32_MIN);
    EXPECT_EQ(preferences.GetText("GM_TEST_USERID"), "海怪 \"7\"\n\xef\xbf\xbd");
    EXPECT_TRUE(preferences.Has("register"));
    EXPECT_FALSE(preferences.Has("gone") || preferences.Has("unsaved"));
    // A value of the other kind isn't converted; the caller gets the fallback.
    EXPECT_EQ(preferences.GetText("HOTFIX_VERSION_CODE", "other kind"), "other kind");
    EXPECT_EQ(preferences.GetInt("GM_TEST_USERID", 5), 5);
}

TEST(Preferences, ADamagedFileCountsAsEmpty) {
    const TempFolder folder;
    // Damage ranges from broken JSON to single values of no known kind: 4000000000 is above
    // INT32_MAX, and fractions and null don't count either.
    for (const char* text : {"", "{\"a\":", "[1]", "{\"a\":4000000000,\"b\":1.5,\"c\":null}"}) {
        ASSERT_TRUE(engine::WriteFile(folder / "preferences", text));
        Preferences preferences(folder / "preferences");
        EXPECT_EQ(preferences.GetInt("a", 7), 7) << text;
        EXPECT_FALSE(preferences.Has("b") || preferences.Has("c"));
    }
}
