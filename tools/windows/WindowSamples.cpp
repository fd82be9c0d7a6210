/*
 * Joins the sample lists of the features into one, built anew at each call, whose order decides
 * which sample a window gets by default.
 */
#include "tools/windows/WindowSamples.h"

namespace tools {

// A survey plays this list from front to back in one game, so what a sample changes is still there
// for those after it.
std::vector<WindowSample> AllWindowSamples() {
    std::vector<WindowSample> all;
    for (const auto& samples : {
             BattleSamples(),
             ChallengeSamples(),
             ChessSamples(),
             FrameworkSamples(),
             GuideSamples(),
             IdleSamples(),
             LadderSamples(),
             OfferSamples(),
             ProgressSamples(),
             HeroSamples(),
             RoadSamples(),
             SdkSamples(),
             SeasonSamples(),
             ShopSamples(),
             SystemSamples(),
             TaskSamples(),
             UiCommonSamples(),
             ActivitySamples(),   // last, because they move the clock on
         })
        all.insert(all.end(), samples.begin(), samples.end());
    return all;
}

}   // namespace tools
