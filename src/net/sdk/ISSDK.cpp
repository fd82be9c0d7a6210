#include "net/sdk/ISSDK.h"

#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Callback.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "framework/ZaveDedi.h"
#include "framework/define/PlayerPrefsDefine.h"
#include "framework/event/EventConfig.h"
#include "framework/time/TimeManager.h"
#include "framework/ui/UIManager.h"
#include "net/NetHooks.h"
#include "net/sdk/KitTestSuiteWindow.h"
#include "net/sdk/KitVideoWindow.h"
#include "net/sdk/Reporting.h"
#include "net/sdk/TASDK.h"

#include <utility>

namespace game {

using engine::Log;
using engine::LogLevel;

namespace {

constexpr int rewardAmount = 100;
constexpr const char* rewardName = "DefaultReward";

bool HasAdFreeCard() { return GetData<PlayerDB>().AdMonthCardDeadline >= TimeManager::GetCurSeconds(); }

}   // namespace

ISSDK& ISSDK::Ins() {
    static engine::PerRun<ISSDK> sdk;
    return *sdk;
}

ISSDK::Mood& ISSDK::Behaviour() {
    static engine::PerRun<Mood> mood([] { return std::make_unique<Mood>(Mood::Play); });
    return *mood;
}

bool ISSDK::IsRewardedVideoAvailable() { return Behaviour() != Mood::NoVideo; }

void ISSDK::LaunchTestSuite() { ShowWindow<KitTestSuitePresenter>(); }

bool ISSDK::ShowRewardedVideo(const std::string& placementName, std::shared_ptr<IIsRewardedVideo> listener) {
    if (HasAdFreeCard()) {
        Log(LogLevel::Log, "月卡免广告模式，广告直接播放成功");
        AdSuccess(placementName, *listener, "月卡免广告");
        return true;
    }
    if (NetHooks::Ins().SkipVideo([=] { AdSuccess(placementName, *listener, "GM免广告"); })) return true;
    if (!_isInit) {
        Log(LogLevel::Error, "ISSDK未初始化");
        return false;
    }
    TellAvailability(listener);
    const Mood mood = Behaviour();
    if (mood == Mood::NoVideo || GetWindow<KitVideoPresenter>()) return false;
    if (mood == Mood::Fail) {
        _answers.push_back([listener] { listener->OnRewardedVideoAdShowFailed(1, "the video could not be shown"); });
        return true;
    }
    _answers.push_back([listener] {
        listener->OnRewardedVideoAdOpened();
        FBSDK::LogOnce(PlayerPrefsDefine::AdImpression);
    });
    if (mood == Mood::Play)
        ShowWindow<KitVideoPresenter>(placementName, listener);
    else
        End(placementName, listener, mood == Mood::Reward);
    return true;
}

void ISSDK::TellAvailability(const std::shared_ptr<IIsRewardedVideo>& listener) {
    const bool isAvailable = IsRewardedVideoAvailable();
    if (std::exchange(_wasAvailable, isAvailable) == isAvailable) return;
    _answers.push_back([=] {
        listener->OnRewardedVideoAvailabilityChanged(isAvailable);
        TASDK::Ins().Track(TAEvents::AdGet, TAParams::AdGet{isAvailable});
    });
}

void ISSDK::Click(const std::string& placementName, const std::shared_ptr<IIsRewardedVideo>& listener) {
    _answers.push_back([=] {
        listener->OnRewardedVideoAdClicked(placementName, rewardName, rewardAmount);
        FBSDK::LogEvent("AdClick");
    });
}

void ISSDK::End(const std::string& placementName, const std::shared_ptr<IIsRewardedVideo>& listener, bool isRewarded) {
    if (isRewarded)
        _answers.push_back([=] {
            listener->OnRewardedVideoAdRewarded(placementName, rewardName, rewardAmount, false);
            CountVideo();
        });
    _answers.push_back([listener] { listener->OnRewardedVideoAdClosed(); });
}

// The reward without a video.
void ISSDK::AdSuccess(const std::string& placementName, IIsRewardedVideo& listener, const std::string& reason) {
    listener.OnRewardedVideoAdOpened();
    listener.OnRewardedVideoAdRewarded(placementName, reason, rewardAmount, true);
    listener.OnRewardedVideoAdClosed();
    CountVideo();
}

void ISSDK::CountVideo() {
    ++GetData<PlayerDB>().WatchAdvertisementTimes;
    ZaveDedi::EventMgr().Send(EventConfig::OnWatchAdvertisement);
}

void ISSDK::OnUpdate() {
    for (size_t waiting = _answers.size(); waiting > 0; --waiting) {
        const engine::Callback<void()> answer = std::move(_answers.front());
        _answers.pop_front();
        answer();
    }
}

}   // namespace game
