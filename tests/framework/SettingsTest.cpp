/*
 * Checks that settings are read from an encrypted text and fall back to defaults, and that records
 * saved for the player come back whole. Read puts a text into a temporary content folder and lets
 * GameSettings::Ins() load it inside a loop of its own. One test reads the settings of the actual
 * build instead and compares them with its build values.
 */
#include "engine/app/Device.h"
#include "engine/assets/Assets.h"
#include "engine/core/task/Loop.h"
#include "engine/storage/Files.h"
#include "framework/settings/BuildSettings.h"
#include "framework/settings/GameSettings.h"
#include "framework/settings/PlayerPrefsHelp.h"
#include "support/ExpectLog.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

using namespace game;

namespace {

// A text, a list and a map, so that the round trip covers nested values as well as plain ones.
struct Crew {
    std::string Captain;
    std::vector<int> Ages;
    engine::OrderedMap<int, std::string> Posts;
};
RECORD(Crew, Captain, Ages, Posts)

GameSettings Read(const std::string& text) {
    const engine::Loop run(engine::Loop::Time::Virtual);
    const TempFolder folder;
    engine::Assets::SetFolder(folder.Path());
    // An empty text writes no file at all, which makes it the case of missing settings; the empty
    // Result counts as success.
    const auto written = text.empty() ? engine::Result<>() : engine::WriteFile(folder / "gameSettings.txt", text);
    EXPECT_TRUE(written);
    // Returned by value, since the loop and the folder end with this function.
    return GameSettings::Ins();
}

}   // namespace

TEST(GameSettings, WhatTheTextLeavesOutKeepsItsValue) {
    // Numbers stand for enum values: 0 becomes QA and 3 becomes LC. "New" belongs to no field and
    // is ignored, while AppVer is not mentioned and keeps "1.0.0".
    const GameSettings settings =
        Read(PlayerPrefsHelp::Encrypt(R"({"TargetFPS":30,"APIEnvironment":0,"LogKey":3,"New":1})"));
    EXPECT_EQ(settings.LogKey, LogKey::LC);
    EXPECT_EQ(settings.TargetFPS, 30);
    EXPECT_EQ(settings.APIEnvironment, APIEnvironment::QA);
    EXPECT_EQ(settings.AppVer, "1.0.0");
    EXPECT_TRUE(settings.IsOpenGuide);
}

TEST(GameSettings, WithoutASoundTextTheGameStartsAnyhow) {
    ExpectLog("ReadGameSettings Error: ");
    // Three ways to fail: no file, a text that cannot be decrypted, and one that decrypts to
    // broken JSON. All end in the same defaults.
    for (const std::string& text : {std::string(), std::string("no cipher"), PlayerPrefsHelp::Encrypt("{broken")}) {
        const GameSettings settings = Read(text);
        EXPECT_EQ(settings.TargetFPS, 60);
        EXPECT_EQ(settings.APIEnvironment, APIEnvironment::Release);
        EXPECT_EQ(settings.DataVer, "0");
        EXPECT_FALSE(settings.IsOpenGM);
    }
}

TEST(GameSettings, AreThoseOfTheBuild) {
    const engine::Loop run(engine::Loop::Time::Virtual);
    const BuildSettings build = BuildSettings::OfThisBuild();
    // The folder has to be set before the first Ins() here, which reads the settings from it.
    engine::Assets::SetFolder(build.ContentFolder());
    EXPECT_EQ(engine::NameOf(GameSettings::Ins().APIEnvironment), build.Get("R7_API_ENVIRONMENT"));
    EXPECT_EQ(GameSettings::Ins().PlayMode, AssetPlayMode::Offline);
}

TEST(PlayerPrefsHelp, KeepsRecordsThatNobodyElseReads) {
    const engine::Loop run(engine::Loop::Time::Virtual);
    // Brackets, an ampersand and quotes have a meaning in common text formats and must survive. So
    // must a negative key and an empty value.
    const Crew crew{"Anne <Bonny> & \"co\"", {31, 7}, {{5, "cook"}, {-1, ""}}};
    EXPECT_TRUE(PlayerPrefsHelp::SaveLocalStorage(crew, "crew"));
    const auto read = PlayerPrefsHelp::GetLocalStorage<Crew>("crew");
    EXPECT_EQ(read.Captain, crew.Captain);
    EXPECT_EQ(read.Ages, crew.Ages);
    EXPECT_EQ(read.Posts, crew.Posts);
    // Reads the raw file, where the captain's name must not appear in plain text.
    EXPECT_EQ(engine::ReadFile(engine::Device::DataFolder() / "crew")->find("Anne"), std::string::npos);
    // A name under which nothing was saved gives an empty record.
    EXPECT_EQ(PlayerPrefsHelp::GetLocalStorage<Crew>("nobody").Captain, "");
}
