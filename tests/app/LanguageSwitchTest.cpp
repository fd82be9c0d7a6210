#include "app/MainScene.h"
#include "data/player/SettingManager.h"
#include "engine/ui/UiRoot.h"
#include "framework/ZaveDedi.h"
#include "framework/language/LanguageManager.h"
#include "framework/scene/SceneManager.h"
#include "support/GameDriver.h"

#include <gtest/gtest.h>

using namespace game;

TEST(LanguageSwitch, TheCitySpeaksAllFour) {
    GameDriver driver;
    driver.EnterCity();
    const std::string name = "LANGUAGEWIN_CHOOSE_LANGUAGE";
    for (const LanguageEnum language :
         {LanguageEnum::Thai, LanguageEnum::Chinese, LanguageEnum::Indonesian, LanguageEnum::English}) {
        EXPECT_TRUE(SettingManager::Ins().SetLanguageType(language));
        ZaveDedi::SceneMgr().LoadScene<MainScene>();
        driver.Frame();
        driver.EnterCity();
        EXPECT_EQ(engine::UiRoot::Get().TextOf(name), LanguageManager::Ins().GetString(name, language));
        EXPECT_EQ(engine::FindFont()->Name(), GetFontName(language));
    }
}
