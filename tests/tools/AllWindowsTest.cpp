#include "tools/windows/WindowSamples.h"
#include "tools/windows/WindowStage.h"

#include <fmt/ranges.h>
#include <gtest/gtest.h>

// A window takes part once it has a sample.
TEST(AllWindows, OpenAndCloseWithoutAComplaint) {
    tools::WindowStage stage(game::LanguageEnum::English);
    stage.TakeLog();
    for (const tools::WindowSample& sample : tools::AllWindowSamples()) {
        const std::string name = sample.Window + "Presenter";
        EXPECT_TRUE(stage.Show(name, sample.State)) << name;
        stage.Clear();
        EXPECT_EQ(fmt::format("{}", fmt::join(stage.TakeLog(), "\n")), "") << name << " " << sample.State;
    }
}
