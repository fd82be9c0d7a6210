#include "app/MainScene.h"
#include "engine/app/AppState.h"
#include "engine/app/Device.h"
#include "engine/assets/Assets.h"
#include "engine/diagnostics/Counts.h"
#include "framework/ZaveDedi.h"
#include "framework/scene/SceneManager.h"
#include "support/GameDriver.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

class EmptyBattle : public game::BaseScene {
public:
    void ConfigScene() override {
        _name = "XGame";
        _path = "Scenes/Empty";
    }
};

}   // namespace

TEST(SceneSwitch, FiftyBattlesLeaveNothingBehind) {
    GameDriver game;
    engine::Assets::AddBuiltIn("Scenes/Empty.scene.json", R"({"Name": "XGame", "Objects": []})");
    game.EnterCity();
    game::SceneManager& scenes = game::ZaveDedi::SceneMgr();
    const auto fight = [&] {
        scenes.LoadScene<EmptyBattle>();
        game.WaitUntil([&] { return scenes.GetCurScene<EmptyBattle>() && !scenes.IsSwitchScene(); }, "the battle");
        scenes.LoadScene<game::MainScene>();
        game.EnterCity();
        game.Step(2s);   // the curtain is gone
    };
    fight();
    const std::map<std::string, int> before = engine::Counts();
    for (int i = 0; i < 50; ++i) fight();
    EXPECT_EQ(engine::Counts(), before);
}

TEST(SceneSwitch, APauseNotesTheTimeInTheCity) {
    GameDriver game;
    game.EnterCity();
    engine::Clock::SetDeviceNow(engine::Clock::DeviceNow());
    const auto pauseAfter = [&](std::chrono::seconds time) {
        game.Step(time);
        engine::detail::appState->SetPaused(true);
        engine::Clock::SetDeviceNow(engine::Clock::DeviceNow() + 1000);
        engine::detail::appState->SetPaused(false);
        return engine::DevicePreferences().GetInt("sim_scene_time");
    };
    EXPECT_NEAR(pauseAfter(20s), 20, 2);
    EXPECT_NEAR(pauseAfter(10s), 10, 1);
}
