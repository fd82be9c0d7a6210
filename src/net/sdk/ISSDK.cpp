#include "net/sdk/ISSDK.h"

#include "data/LocalDataManager.h"
#include "data/PlayerDB.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "framework/time/TimeManager.h"
#include "framework/ui/UIManager.h"
#include "net/sdk/KitVideoWindow.h"
#include "net/sdk/Reporting.h"

#include <utility>

namespace game {

using engine::Log;
using engine::LogLevel;

namespace {

constexpr int rewardAmount = 100;

bool HasAdFreeCard() { return GetData<PlayerDB>().AdMonthCardDeadline >= TimeManager::GetCurSeconds(); }

}   // namespace

ISSDK& ISSDK::Ins() {
    static engine::PerRun<ISSDK> sdk;
    return *sdk;
}

ISSDK::Mood& ISSDK::Behaviour() {
    static engine::PerRun<Mood> mood;
    return *mood;
}

bool ISSDK::IsRewardedVideoAvailable() { return Behaviour() != Mood::NoVideo; }

bool ISSDK::ShowRewardedVideo(const std::string& placementName, std::shared_ptr<IIsRewardedVideo> listener) {
    if (HasAdFreeCard()) {
        Log(LogLevel::Log, "月卡免广告模式，广告直接播放成功");
        listener->OnRewardedVideoAdOpened();
        Grant(placementName, *listener, "月卡免广告", true);
        listener->OnRewardedVideoAdClosed();
        return true;
    }
    if (!_isInit) {
        Log(LogLevel::Error, "ISSDK未初始化");
        return false;
    }
    const Mood mood = Behaviour();
    if (mood == Mood::NoVideo) return false;
    if (mood == Mood::Fail) {
        _answers.push_back([listener] { listener->OnRewardedVideoAdShowFailed(1, "the video could not be shown"); });
        return true;
    }
    _answers.push_back([listener] {
        listener->OnRewardedVideoAdOpened();
        FBSDK::LogOnce("AdImpression");
    });
    if (mood == Mood::Play)
        ZaveDedi::UIMgr().ShowWindow<KitVideoPresenter>({placementName, listener});
    else
        End(placementName, listener, mood == Mood::Reward);
    return true;
}

void ISSDK::End(const std::string& placementName, const std::shared_ptr<IIsRewardedVideo>& listener, bool isRewarded) {
    if (isRewarded) _answers.push_back([=, this] { Grant(placementName, *listener, "DefaultReward", false); });
    _answers.push_back([listener] { listener->OnRewardedVideoAdClosed(); });
}

void ISSDK::Grant(const std::string& placementName, IIsRewardedVideo& listener, const std::string& rewardName,
                  bool isVip) {
    listener.OnRewardedVideoAdRewarded(placementName, rewardName, rewardAmount, isVip);
    ++GetData<PlayerDB>().WatchAdvertisementTimes;
    ZaveDedi::EventMgr().Send(EventConfig::OnWatchAdvertisement);
}

void ISSDK::OnUpdate() {
    for (const auto& answer : std::exchange(_answers, {})) answer();
}

}   // namespace game
