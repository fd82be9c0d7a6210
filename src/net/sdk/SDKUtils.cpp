#include "net/sdk/SDKUtils.h"

#include "engine/app/App.h"
#include "framework/settings/BuildSettings.h"

void game::SDKUtils::OpenStorePage() {
    constexpr const char* applicationId = "com.zelko.r7";   // in the store
    const std::string store = BuildSettings::OfThisBuild().Get("R7_STORE_PAGE");
    if (!store.empty()) engine::App::OpenUrl(store + applicationId);
}
