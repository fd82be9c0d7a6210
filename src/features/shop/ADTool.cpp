/*
 * Leads a request for a rewarded video to the SDK. A holder of the ad-free card skips the dialog;
 * anyone else first chooses in AdvertisementPresenter, and the video starts unless the choice is
 * Cancel. The simple overload wraps its callback in a Viewer and then takes the same path as
 * callers with their own listener.
 */
#include "features/shop/ADTool.h"

#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "engine/core/Callback.h"
#include "engine/core/Log.h"
#include "features/shop/AdvertisementWindow.h"
#include "features/shop/MonthCardTool.h"
#include "framework/ui/UIManager.h"
#include "net/sdk/ISSDK.h"
#include "net/sdk/TASDK.h"
#include "ui_common/dialogs/Tips.h"

namespace game::ADTool {
namespace {

using engine::Log;
using engine::LogLevel;

// Adapts the SDK's events to a single callback. Only the reward event calls it; the others, a
// failure included, are just logged.
class Viewer final : public IIsRewardedVideo {
public:
    Viewer(engine::Callback<void()> onRewarded, int adTypeId)
        : _onRewarded(std::move(onRewarded)), _adTypeId(adTypeId) {}

    void OnRewardedVideoAdOpened() override { Log(LogLevel::Log, "打开广告"); }
    void OnRewardedVideoAdClosed() override { Log(LogLevel::Log, "关闭广告"); }
    void OnRewardedVideoAdClicked(const std::string&, const std::string&, int) override {
        Log(LogLevel::Log, "点击广告");
    }
    void OnRewardedVideoAvailabilityChanged(bool) override { Log(LogLevel::Log, "广告可用性变化"); }
    void OnRewardedVideoAdShowFailed(int errorCode, const std::string& errorMsg) override {
        Log(LogLevel::Log, "广告显示失败，code: ", errorCode, " message: ", errorMsg);
    }
    void OnRewardedVideoAdRewarded(const std::string&, const std::string&, int, bool isVip) override {
        Log(LogLevel::Log, "获得广告奖励");
        _onRewarded();
        // An ID of 0 means that the caller wants no report. Rewards flagged isVip aren't counted
        // as played videos.
        if (_adTypeId != 0 && !isVip) TASDK::Ins().Track(TAEvents::AdPlaySuccess, TAParams::AdPlaySuccess{_adTypeId});
    }

private:
    engine::Callback<void()> _onRewarded;
    int _adTypeId = 0;
};

void Show(std::shared_ptr<IIsRewardedVideo> listener) {
    // The SDK returns false if it can't show a video, and the player then gets a tip.
    if (!ISSDK::Ins().ShowRewardedVideo("DefaultRewardedVideo", std::move(listener)))
        SimTools::ShowStringTipHud("TIPS_NO_ADS_TO_LOOK");
}

}   // namespace

void CheckOrShowAdConfirmDialog(std::string info, engine::Callback<void()> onRewarded, int adTypeId) {
    CheckOrShowAdConfirmDialog(std::move(info), std::make_shared<Viewer>(std::move(onRewarded), adTypeId));
}

void CheckOrShowAdConfirmDialog(std::string info, std::shared_ptr<IIsRewardedVideo> listener,
                                engine::Callback<void(EAdConfirmType)> callback) {
    if (MonthCardTool::IsMonthCardValid(MonthCardType::AD)) return Show(std::move(listener));
    ShowWindow<AdvertisementPresenter>(std::move(info), [listener, callback](EAdConfirmType choice) {
        // BuyCard goes on to Show as well, so a player who has just bought the card still gets
        // this reward. The callback runs after Show and also hears of a Cancel.
        if (choice != EAdConfirmType::Cancel) Show(listener);
        if (callback) callback(choice);
    });
}

}   // namespace game::ADTool
