#pragma once

#include "engine/core/Callback.h"
#include "engine/core/value/Value.h"

#include <functional>
#include <string>
#include <vector>

namespace tools {

// How a window is opened for its picture, if it needs more than nothing: `Prepare` gives the player what it shows, and
// returns the arguments. The game is in the city then, with an empty save.
//
//     {"MailList", "gift", [] {
//          MailManager::Ins().CreateLocalMailFromID(10000, {{100001, 500}});
//          return engine::Args{};
//      }},
struct WindowSample {
    std::string Window, State;
    std::function<engine::Args()> Prepare;
    bool InBattle = false;                    // it is shown over a paused ladder battle, not over the city
    engine::Callback<void()> WhenOpen = {};   // for states that a window only shows on request
    double ExtraSeconds = 0;                  // for a window that takes longer than others to come to rest
};

// Each feature's samples are in a file of their own in tools/windows/samples/, with a line in WindowSamples.cpp. A
// window's first sample is its default.
std::vector<WindowSample> AllWindowSamples();

std::vector<WindowSample> ActivitySamples();
std::vector<WindowSample> BattleSamples();
std::vector<WindowSample> ChallengeSamples();
std::vector<WindowSample> ChessSamples();
std::vector<WindowSample> FrameworkSamples();
std::vector<WindowSample> GuideSamples();
std::vector<WindowSample> IdleSamples();
std::vector<WindowSample> LadderSamples();
std::vector<WindowSample> OfferSamples();
std::vector<WindowSample> ProgressSamples();
std::vector<WindowSample> HeroSamples();
std::vector<WindowSample> RoadSamples();
std::vector<WindowSample> SdkSamples();
std::vector<WindowSample> SeasonSamples();
std::vector<WindowSample> ShopSamples();
std::vector<WindowSample> SystemSamples();
std::vector<WindowSample> TaskSamples();
std::vector<WindowSample> UiCommonSamples();

}   // namespace tools
