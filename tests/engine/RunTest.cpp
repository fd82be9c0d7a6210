/*
 * Plays whole runs of the engine without a display and checks what they leave behind. A script of
 * player actions goes through Run, and a subscriber on the frame step turns the resulting input
 * into text to compare. Other tests hold a Program themselves, so that they can play a single
 * frame, read the picture, or end the run halfway and look at the saved file.
 */
#include "engine/app/App.h"
#include "engine/app/AppState.h"
#include "engine/app/Device.h"
#include "engine/app/Run.h"
#include "engine/app/Screen.h"
#include "engine/assets/Assets.h"
#include "engine/core/Clock.h"
#include "engine/core/task/Loop.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteAtlas.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "framework/settings/BuildSettings.h"
#include "support/ExpectLog.h"
#include "support/TempFolder.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <optional>

using namespace engine;

namespace {

// Writes down what the player does, frame by frame.
int RunWatched(const std::string& script, std::string& seen) {
    RunOptions options;
    options.Headless = true;
    options.FrameLimit = 2000;
    options.Script = script;
    // Declared out here so that they live until Run returns, past the end of the Start callback
    // that fills them.
    Subscription watch, quit;
    options.Start = [&] {
        watch = Loop::At(Step::Frame).Add([&] {
            const Vector2 at = Input::PointerPosition();
            if (Input::PointerWentDown()) seen += fmt::format("{}: down {} {}\n", Clock::FrameNumber(), at.x, at.y);
            if (Input::PointerWentUp()) seen += fmt::format("{}: up {} {}\n", Clock::FrameNumber(), at.x, at.y);
            if (Input::WentDown(Key::Escape)) seen += "escape\n";
            if (Input::Wheel() != 0) seen += "wheel\n";
            seen += Input::TypedText();
        });
        quit = App::QuitHooks().Add([&] { seen += "quit"; });
    };
    return Run(std::move(options));
}

TEST(Run, PlaysAScriptWithoutADisplay) {
    std::string seen;
    const int exitCode = RunWatched(
        "# two taps\n"
        "tap 100 200\n"
        "  wait 0.5 \n"
        "drag 0 1920 300 1920 0.1\n"
        "key Escape\n"
        "wheel -1\n"
        "text Anne Bonny\n"
        "wait 0.1\n"
        "quit\n",
        seen);
    EXPECT_EQ(exitCode, 0);
    // The script counts y from the top and the pointer from the bottom, so 200 becomes 1920 - 200
    // = 1720. The quit hook writes its word straight after the typed text.
    EXPECT_EQ(seen,
              "1: down 100 1720\n2: up 100 1720\n"
              "33: down 0 0\n41: up 300 0\n"
              "escape\nwheel\nAnne Bonnyquit");
}

TEST(Run, ShowsTheWorldWithThePicturesOfTheGame) {
    RunOptions options;
    options.Headless = true;
    options.ContentFolder = game::BuildSettings::OfThisBuild().ContentFolder();
    Program program(options);
    Scene::Create("camera").Add<Camera>();
    Node& button = Scene::Create("button_green");
    const auto atlas = Assets::Load<SpriteAtlas>("Pictures/common");
    button.Add<SpriteRenderer>().Sprite = atlas->Find("button_green");
    // Both ways of loading must give the same object, not two equal ones.
    EXPECT_EQ(atlas->Find("button_green"), Assets::Load<Sprite>("button_green").Share());
    EXPECT_EQ(atlas->Find("nobody"), nullptr);
    program.Frame();
    EXPECT_NE(Screen::Picture().At(540, 960), Black);
    button.SetShown(false);
    // No frame is played after hiding, so the picture has to follow the scene as it is at this
    // call.
    EXPECT_EQ(Screen::Picture().At(540, 960), Black);
}

TEST(Run, SavesThePreferencesWhenThePlayerLooksAwayOrLeaves) {
    const TempFolder folder;
    RunOptions options;
    options.Headless = true;
    options.DataFolder = folder / "r7";
    // Optional, so that the program can end while the folder and the options live on.
    std::optional<Program> program(options);
    // Reads the file anew each time; asking DevicePreferences would not show whether anything was
    // written.
    const auto isSaved = [&](int value) {
        return Preferences(options.DataFolder / "preferences").GetInt("Volume") == value;
    };
    DevicePreferences().Set("Volume", 1);
    detail::appState->SetFocus(false);
    EXPECT_TRUE(isSaved(1));
    DevicePreferences().Set("Volume", 2);
    detail::appState->SetPaused(true);
    EXPECT_TRUE(isSaved(2));
    DevicePreferences().Set("Volume", 3);
    // Setting alone writes nothing, so the 3 found below comes from the end of the program.
    EXPECT_FALSE(isSaved(3));
    program.reset();
    EXPECT_TRUE(isSaved(3));
}

TEST(Run, TellsWhatAScriptCannotDo) {
    std::string seen;
    ExpectLog("nothing to tap at CityWin/btn_mail");
    EXPECT_EQ(RunWatched("tap CityWin/btn_mail", seen), 1);
    // A missing target ends the run with code 1, but a line that cannot be understood throws.
    for (const char* wrong : {"tap", "tap 1", "jump 3", "wait long", "key Foo", "quit now"})
        EXPECT_THROW(RunWatched(std::string("wait 1\n") + wrong, seen), std::runtime_error) << wrong;
}

}   // namespace
