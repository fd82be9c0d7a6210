/*
 * Builds samples for three windows whose names begin with "Kit". Each sample holds a callable that
 * makes the window's arguments when it is called, not while the list is built.
 */
#include "engine/core/Callback.h"
#include "framework/language/Text.h"
#include "net/sdk/ISSDK.h"
#include "net/sdk/LocalGameServices.h"
#include "tools/windows/WindowSamples.h"

#include <memory>

namespace tools {

using namespace game;

namespace {

struct Nobody final : IIsRewardedVideo {
    void OnRewardedVideoAdRewarded(const std::string&, const std::string&, int, bool) override {}
};

}   // namespace

std::vector<WindowSample> SdkSamples() {
    // Captured by copy in the KitPay sample, whose callable is still in use after this function
    // has returned.
    const engine::Callback<void(LocalGameServices::Mood)> nothing = [](LocalGameServices::Mood) {};
    return {
        {"KitPay", "",
         [=] {
             return engine::Args{Text("festival_royal_track"), 9.99, nothing};
         }},
        {"KitTestSuite", "", [] { return engine::Args{}; }},
        {"KitVideo", "",
         [] {
             // Declared with the interface type, so Args receives a shared_ptr<IIsRewardedVideo>
             // and not a shared_ptr<Nobody>.
             const std::shared_ptr<IIsRewardedVideo> viewer = std::make_shared<Nobody>();
             return engine::Args{"DefaultRewardedVideo", viewer};
         }},
    };
}

}   // namespace tools
