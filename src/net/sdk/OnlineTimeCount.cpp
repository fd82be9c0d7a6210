#include "net/sdk/OnlineTimeCount.h"

#include "engine/app/Device.h"
#include "engine/core/Clock.h"
#include "engine/core/PerRun.h"
#include "framework/define/PlayerPrefsDefine.h"

#include <utility>

namespace game::OnlineTimeCount {

namespace {

constexpr std::string_view key = PlayerPrefsDefine::OnlineTime;

struct Start {
    int64_t Second = engine::Clock::DeviceNow();
};
engine::PerRun<Start> start;

}   // namespace

void Restart() { start->Second = engine::Clock::DeviceNow(); }

int GetOnlineTime() { return engine::DevicePreferences().GetInt(key); }

int UpdateOnlineTime() {
    const int64_t now = engine::Clock::DeviceNow();
    // A clock that was set back takes nothing away.
    const int64_t span = std::max<int64_t>(0, now - std::exchange(start->Second, now));
    engine::DevicePreferences().Set(key, int32_t(GetOnlineTime() + span));
    return GetOnlineTime();
}

}   // namespace game::OnlineTimeCount
