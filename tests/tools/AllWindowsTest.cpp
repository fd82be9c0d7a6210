#include "tools/windows/WindowStage.h"

#include <fmt/ranges.h>
#include <gtest/gtest.h>

// A window that needs arguments or data to open gets them from its sample, see tools/windows/WindowSamples.h.
TEST(AllWindows, OpenAndCloseWithoutAComplaint) {
    tools::WindowStage stage(game::LanguageEnum::English);
    stage.TakeLog();
    for (const std::string& name : tools::AllWindows()) {
        if (!name.ends_with("Presenter")) continue;
        EXPECT_TRUE(stage.Show(name)) << name;
        stage.Clear();
        EXPECT_EQ(fmt::format("{}", fmt::join(stage.TakeLog(), "\n")), "") << name;
    }
}
