#include "net/sdk/SDKUtils.h"

#include "engine/app/App.h"
#include "engine/app/Device.h"
#include "framework/settings/BuildSettings.h"

void game::SDKUtils::OpenStorePage() {
    const std::string store = BuildSettings::OfThisBuild().Get("R7_STORE_PAGE");
    if (!store.empty()) engine::App::OpenUrl(store + engine::Device::ApplicationId());
}
