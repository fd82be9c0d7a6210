/*
 * Drives a headless Program with input scripts and checks the diagnostic controls, the counts of
 * living things and the frame rate. Play feeds a script frame by frame, the controls react during
 * those frames, and the tests then read the results from plain variables or from the picture.
 */
#include "engine/app/Screen.h"
#include "engine/core/task/Task.h"
#include "engine/diagnostics/Counts.h"
#include "engine/diagnostics/Fps.h"
#include "engine/diagnostics/Gui.h"
#include "engine/input/InputScript.h"
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

#include "engine/app/Run.h"

using namespace engine;

namespace {

struct DiagnosticsTest : testing::Test {
    Program program{[] {
        RunOptions options;
        options.Headless = true;
        return options;
    }()};

    void Play(const std::string& script) {
        // The task must stay alive while the frames advance it. One more frame after its end lets
        // the controls see the last input.
        const Task<> task = PlayInputScript(script);
        while (!task.IsDone()) program.Frame();
        program.Frame();
    }
};

TEST_F(DiagnosticsTest, ControlsWorkWithoutADisplay) {
    int clicks = 0;
    bool isOn = false;
    std::string name = "Anné";
    // The hook lives as long as this subscription, which is declared after the variables it refers
    // to and so ends before them.
    const auto gui = Gui::Hooks().Add([&] {
        Gui::Window({100, 100, 500, 400}, "Tools", [&] {
            // Places are relative to the window: the button covers x 120 to 320 and y 160 to 220
            // on the screen, so a tap at 150 190 hits it and one at 30 30 misses.
            clicks += Gui::Button({20, 60, 200, 60}, "Win");
            isOn = Gui::Toggle({20, 140, 300, 50}, isOn, "Fast");
            name = Gui::TextField({20, 220, 300, 50}, name);
        });
    });
    Play("tap 150 190\ntap 30 30\ndrag 150 190 550 450 0.1");   // off the button: no click
    EXPECT_EQ(clicks, 1);
    Play("tap 150 260");
    EXPECT_TRUE(isOn);
    // The first Backspace comes before the field is tapped and changes nothing. The second removes
    // the whole é, which is two bytes in UTF-8.
    Play("key Backspace\ntap 150 340\nkey Backspace\ntext e Bonny");
    EXPECT_EQ(name, "Anne Bonny");

    const Pixels picture = Screen::Picture();
    EXPECT_EQ(picture.At(125, 165), Gui::Skin().Face);
    EXPECT_EQ(picture.At(700, 700), Black);
}

TEST_F(DiagnosticsTest, ComponentsCanAskForControls) {
    struct Tool : Component {
        int Clicks = 0;
        void OnGui() override { Clicks += Gui::Button({20, 60, 200, 60}, "Win"); }
    };
    Tool& tool = Scene::Create("tool").Add<Tool>();
    Play("tap 50 90");
    // A hidden object gets no OnGui, so the second tap finds no button.
    tool.Object().SetShown(false);
    Play("tap 50 90");
    EXPECT_EQ(tool.Clicks, 1);
}

TEST_F(DiagnosticsTest, CountsShowWhatIsLeft) {
    const auto before = Counts();
    {
        Life life;
        // The lambda captures nothing, so the coroutine can outlive it. No frame runs in this
        // block, so the task is still waiting when life ends it.
        Spawn(life, [](int) -> Task<> { co_await DelayReal(1000); }(0));
        life.Keep(Loop::At(Step::Frame).Add([] {}));
        EXPECT_EQ(Counts()["tasks"], before.at("tasks") + 1);
        EXPECT_EQ(Counts()["subscriptions"], before.at("subscriptions") + 1);
    }
    EXPECT_EQ(Counts(), before);
}

TEST_F(DiagnosticsTest, FpsFollowsTheFrames) {
    for (int i = 0; i < 30; ++i) program.Frame();
    // Sixty after thirty frames means that a frame counts as a sixtieth of a second.
    EXPECT_EQ(Fps(), 60);
}

}   // namespace
