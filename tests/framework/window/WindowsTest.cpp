/*
 * Opens the framework's windows, taps them and steps frames to check when their callbacks arrive
 * and when they stop showing. The fixture registers the framework before a test asks for a window.
 * Callbacks leave a word through Note, and TakeNotes hands over and clears what has gathered, so a
 * check sees what came since the one before.
 */
#include "engine/ui/UiRoot.h"
#include "framework/FrameworkRun.h"
#include "framework/RegisterFramework.h"
#include "framework/window/NetworkPromptWindow.h"
#include "framework/window/SwitchSceneWindow.h"
#include "framework/window/WaittingWindow.h"

#include <gtest/gtest.h>

using namespace game;

namespace {

class FrameworkWindows : public testing::Test, public FrameworkRun {
protected:
    FrameworkWindows() { RegisterFramework(); }

    // A missing button ends Tap alone, because ASSERT_TRUE returns from the function it stands in;
    // the calling test goes on.
    void Tap(std::string_view path) {
        const auto place = engine::UiRoot::Get().FindTapPlace(path);
        ASSERT_TRUE(place) << path;
        engine::UiRoot::Get().Touches().Begin(0, *place);
        engine::UiRoot::Get().Touches().End(0, *place);
    }

    UIManager& windows = ZaveDedi::UIMgr();
};

}   // namespace

TEST_F(FrameworkWindows, NetworkPromptTriesAgainOnceItHasClosed) {
    windows.ShowWindow<NetworkPromptWinPresenter>([] { Note("again"); });
    Frames(30);
    Tap("NetworkPromptWin/btn_submit");
    // The tap itself must not run the callback; it comes in the frames after, once the window has
    // closed.
    EXPECT_EQ(TakeNotes(), "");
    Frames(3);
    EXPECT_EQ(TakeNotes(), "again");

    // A new one without a callback calls nobody.
    Frames(100);
    windows.ShowWindow<NetworkPromptWinPresenter>();
    Frames(30);
    Tap("NetworkPromptWin/btn_submit");
    Frames(3);
    EXPECT_EQ(TakeNotes(), "");
}

TEST_F(FrameworkWindows, WaitingOverlayCatchesTapsUntilItHasFaded) {
    windows.ShowWindow<WaittingPresenter>();
    // Taken before hiding, so that the same view can be asked during and after the fade.
    BaseView& view = windows.GetWindow<WaittingPresenter>()->View();
    Frames(20);
    EXPECT_TRUE(engine::UiRoot::Get().HitTest({500, 500}));
    windows.HideWindow<WaittingPresenter>();
    Frames(3);
    EXPECT_TRUE(view.IsShowing());
    Frames(20);
    EXPECT_FALSE(view.IsShowing());
}

TEST_F(FrameworkWindows, CurtainClosesAndOpensWhileTheGameStands) {
    auto& curtain = windows.ShowWindow<SwitchScenePresenter>([] { Note("closed"); }, [] { Note("open"); });
    Frames(12);
    EXPECT_EQ(TakeNotes(), "closed");
    // Turns a point of one half into root coordinates. The left half's x 540 and the right half's
    // x 0 must meet within 1 when the curtain is closed.
    const auto edge = [&](const char* half, float x) { return curtain.View().Content()->Get(half).ToRoot({x, 0}).x; };
    EXPECT_NEAR(edge("left", 540), edge("right", 0), 1);

    // Game time stands still from here, yet the opening must finish within 16 frames and remove
    // the window.
    engine::Clock::SetTimeScale(0);
    curtain.OpenTween();
    Frames(16);
    EXPECT_EQ(TakeNotes(), "open");
    EXPECT_FALSE(windows.GetWindow<SwitchScenePresenter>());
}
