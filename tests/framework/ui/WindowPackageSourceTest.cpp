/*
 * Fills a window from a UI package and checks when its content and the callback arrive. The
 * fixture starts a background load in its constructor, so a test begins with that load pending.
 * Frames are then stepped by hand, which lets a test cancel the load or overtake it with a direct
 * one before it finishes.
 */
#include "framework/ui/WindowPackageSource.h"

#include "engine/ui/package/UiPackage.h"
#include "framework/FrameworkRun.h"
#include "support/ExpectLog.h"

#include <gtest/gtest.h>

using engine::UiPackage;

namespace {

struct BackgroundLoad : testing::Test {
    BackgroundLoad() {
        engine::Assets::AddBuiltIn("UIPackages/Raft/Raft.xml", R"(<package><window name="Main"/></package>)");
        source.LoadAsync([this] { ++calls; });
    }

    // Declared first, so it outlives the window and the source, which are destroyed before it.
    FrameworkRun run;
    engine::UiPtr<engine::Window> window = engine::MakeUi<engine::Window>();
    game::WindowPackageSource source{*window, "Raft", "Main"};
    int calls = 0;
};

}   // namespace

TEST_F(BackgroundLoad, FillsTheWindowInALaterFrame) {
    EXPECT_FALSE(window->Content());
    run.Frames(2);
    EXPECT_TRUE(window->Content());
    EXPECT_EQ(calls, 1);
}

TEST_F(BackgroundLoad, CancelledOrFailedNeverCallsBack) {
    source.Cancel();
    ExpectLog("there is no UI package");
    game::WindowPackageSource missing(*window, "Wreck", "Main");
    missing.LoadAsync([this] { ++calls; });
    run.Frames(2);
    EXPECT_EQ(calls, 0);
    EXPECT_FALSE(UiPackage::IsLoaded("Raft"));
}

TEST_F(BackgroundLoad, OvertakenKeepsTheContentAndLeaksNoPackage) {
    // The direct load overtakes the pending one. Content is read before a frame runs, while calls
    // is counted after two, so a second callback would show.
    source.Load([] {});
    const engine::Ref<engine::UiComponent> content = window->Content();
    run.Frames(2);
    EXPECT_TRUE(content);
    EXPECT_EQ(calls, 1);
    source.Cancel();
    EXPECT_FALSE(UiPackage::IsLoaded("Raft"));
}
