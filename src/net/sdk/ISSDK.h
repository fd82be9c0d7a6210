#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Ref.h"

#include <deque>
#include <memory>
#include <string>

namespace game {

// A listener for the outcome of a rewarded video. It lives until its last callback, so it must check whether its window
// still exists.
class IIsRewardedVideo {
public:
    virtual ~IIsRewardedVideo() = default;
    virtual void OnRewardedVideoAdOpened() {}
    virtual void OnRewardedVideoAdClosed() {}
    // `isVip`: paid for with a card instead of being watched.
    virtual void OnRewardedVideoAdRewarded(const std::string& placementName, const std::string& rewardName, int amount,
                                           bool isVip) = 0;
    virtual void OnRewardedVideoAdShowFailed(int /*errorCode*/, const std::string& /*errorMsg*/) {}
    virtual void OnRewardedVideoAdClicked(const std::string& /*placementName*/, const std::string& /*rewardName*/,
                                          int /*amount*/) {}
    virtual void OnRewardedVideoAvailabilityChanged(bool /*isAvailable*/) {}
};

// Videos that the player watches for a reward. On a desktop a picture with a countdown stands in for them. Each request
// gets its own answers, in their order, from OnUpdate.
class ISSDK {
public:
    static ISSDK& Ins();

    void Init() { _isInit = true; }
    // Returns false if no video can be shown now.
    bool ShowRewardedVideo(const std::string& placementName, std::shared_ptr<IIsRewardedVideo> listener);
    static bool IsRewardedVideoAvailable();
    static void LaunchTestSuite();
    void OnUpdate();

    // The stand-in's behaviour. Tests and scripts set it beforehand.
    enum class Mood { Play, Reward, Skip, Fail, NoVideo };
    static Mood& Behaviour();

    // For the stand-in: the player tapped the advertisement; the video is over.
    void Click(const std::string& placementName, const std::shared_ptr<IIsRewardedVideo>& listener);
    void End(const std::string& placementName, const std::shared_ptr<IIsRewardedVideo>& listener, bool isRewarded);

private:
    void TellAvailability(const std::shared_ptr<IIsRewardedVideo>& listener);
    static void AdSuccess(const std::string& placementName, IIsRewardedVideo& listener, const std::string& reason);
    static void CountVideo();

    bool _isInit = false;
    bool _wasAvailable = false;
    std::deque<engine::Callback<void()>> _answers;
};

}   // namespace game
