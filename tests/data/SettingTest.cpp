/*
 * Checks how the player's settings decide language, font and SDK code, and how switches and
 * rewards for sharing show in the manager's answers. Each test calls Start itself, so it can
 * prepare the configuration first. The managers, the locale and the default font are shared by the
 * whole process, so the fixture sets the last two back at its end.
 */
#include "data/blocks/CommunityData.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerHooks.h"
#include "data/player/SettingData.h"
#include "data/player/SettingManager.h"
#include "engine/audio/Audio.h"
#include "framework/define/CommonConfig.h"
#include "framework/language/LanguageManager.h"
#include "framework/sound/SoundManager.h"
#include "framework/time/TimeManager.h"
#include "support/ExpectLog.h"
#include "support/PlayerStore.h"
#include "support/TempFolder.h"
#include "support/TestTables.h"

#include <gtest/gtest.h>

#include <cstdlib>

using namespace game;

namespace {

class SettingTest : public testing::Test {
protected:
    // The locale and the SDK hook have to be in place before the managers start, because a new
    // player's language is chosen and reported right then.
    void Start(const char* locale) {
        setenv("LC_ALL", locale, true);
        EXPECT_TRUE(player.store.InitDB());
        PlayerHooks::Ins().SetSdkLanguage = [this](const std::string& code) { sdkCode = code; };
        Settings().Init();
        LanguageManager::Ins().Init();
    }
    // Without this, the next test would begin with the locale and font of this one.
    ~SettingTest() override {
        setenv("LC_ALL", "C", true);
        engine::SetDefaultFont("Default");
    }

    static SettingManager& Settings() { return SettingManager::Ins(); }

    // Declared before the player, which takes its path, and therefore removed after it.
    TempFolder folder;
    TestTables tables;
    PlayerStore player{folder.Path()};
    std::string sdkCode;
};

}   // namespace

TEST_F(SettingTest, ANewPlayerHasTheLanguageOfTheDevice) {
    Start("th_TH.UTF-8");
    EXPECT_EQ(GetData<SettingData>().LangueType, int(LanguageEnum::Thai));
    EXPECT_EQ(LanguageManager::Ins().LanguageType(), LanguageEnum::Thai);
    EXPECT_EQ(engine::FindFont()->Name(), "Font_Thai");
    EXPECT_EQ(sdkCode, "th");

    EXPECT_TRUE(Settings().SetLanguageType(LanguageEnum::Chinese));
    // Choosing the current language again changes nothing and returns false. So does a number
    // without a configuration, which also logs and leaves the language as it was.
    EXPECT_FALSE(Settings().SetLanguageType(LanguageEnum::Chinese));
    EXPECT_EQ(engine::FindFont()->Name(), "Font_Chinese");
    EXPECT_EQ(sdkCode, "zh-Hant");
    ExpectLog("无语言类型为：9 的语言配置！");
    EXPECT_FALSE(Settings().SetLanguageType(LanguageEnum(9)));
    EXPECT_EQ(GetData<SettingData>().LangueType, int(LanguageEnum::Chinese));
}

TEST_F(SettingTest, AForcedLanguageBeatsTheDevice) {
    // Must be set before Start, where the language is picked.
    CommonConfig::Ins().InitLanguage = int(LanguageEnum::Indonesian);
    Start("th_TH.UTF-8");
    EXPECT_EQ(GetData<SettingData>().LangueType, int(LanguageEnum::Indonesian));
    EXPECT_EQ(LanguageManager::Ins().LanguageType(), LanguageEnum::Indonesian);
}

TEST_F(SettingTest, SwitchesAreAppliedAndKept) {
    Start("C");
    // Effects and music are separate switches: the music stays on, while a skill no longer makes a
    // sound.
    Settings().SetEftActive(false);
    EXPECT_EQ(GetData<SettingData>().Eft, 0);
    EXPECT_TRUE(Settings().GetBgmActive());
    SoundManager::Ins().PlaySkill("Slash");
    EXPECT_TRUE(engine::Audio::Played().empty());
}

TEST_F(SettingTest, EachDayRewardsSharingAnew) {
    using enum SettingManager::ShareState;
    Start("C");
    SettingData& data = GetData<SettingData>();
    EXPECT_EQ(Settings().GetShareFacebookState(), NotShared);
    // The date alone means shared, and the reward flag on top of it means rewarded. The other
    // service has its own pair and is not affected.
    data.FirstShareFacebookData = {2026, 12, 24, 9, 30, 5};
    EXPECT_EQ(Settings().GetShareFacebookState(), Shared);
    data.IsGetShareFacebookReward = true;
    EXPECT_EQ(Settings().GetShareFacebookState(), Rewarded);
    EXPECT_EQ(Settings().GetShareDiscardState(), NotShared);

    // Nothing else is new either: sharing alone brings the mark back.
    data.IsGetShareDiscardReward = true;
    data.FirstShareDiscardData = data.FirstShareFacebookData.Get();
    // Clears the remaining reasons for the mark on the settings button, so that its return after
    // the change of day comes from sharing.
    GetData<PlayerDB>().IsCodeDiscardClick = true;
    GetData<CommunityData>().HasSubmitFeedback = 1;
    EXPECT_FALSE(Settings().CheckSettingBtnState());
    TimeManager::Ins().OnDailyChange();
    EXPECT_EQ(Settings().GetShareFacebookState(), NotShared);
    EXPECT_TRUE(Settings().CheckSettingBtnState());
}
