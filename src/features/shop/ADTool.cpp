#include "features/shop/ADTool.h"

#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "features/shop/AdvertisementWindow.h"
#include "features/shop/MonthCardTool.h"
#include "framework/ui/UIManager.h"
#include "net/sdk/ISSDK.h"
#include "net/sdk/TASDK.h"
#include "ui_common/dialogs/Tips.h"

namespace game::ADTool {
namespace {

class Viewer final : public IIsRewardedVideo {
public:
    Viewer(std::function<void()> onRewarded, int adTypeId) : _onRewarded(std::move(onRewarded)), _adTypeId(adTypeId) {}

    void OnRewardedVideoAdRewarded(const std::string&, const std::string&, int, bool isVip) override {
        _onRewarded();
        if (_adTypeId != 0 && !isVip) TASDK::Ins().Track(TAEvents::AdPlaySuccess, TAParams::AdPlaySuccess{_adTypeId});
    }

private:
    std::function<void()> _onRewarded;
    int _adTypeId = 0;
};

void Show(std::shared_ptr<IIsRewardedVideo> listener) {
    if (!ISSDK::Ins().ShowRewardedVideo("DefaultRewardedVideo", std::move(listener)))
        SimTools::ShowStringTipHud("TIPS_NO_ADS_TO_LOOK");
}

}   // namespace

void CheckOrShowAdConfirmDialog(std::string info, std::function<void()> onRewarded, int adTypeId) {
    CheckOrShowAdConfirmDialog(std::move(info), std::make_shared<Viewer>(std::move(onRewarded), adTypeId));
}

void CheckOrShowAdConfirmDialog(std::string info, std::shared_ptr<IIsRewardedVideo> listener,
                                std::function<void(EAdConfirmType)> callback) {
    if (MonthCardTool::IsMonthCardValid(MonthCardType::AD)) return Show(std::move(listener));
    ShowWindow<AdvertisementPresenter>(std::move(info), [listener, callback](EAdConfirmType choice) {
        if (choice != EAdConfirmType::Cancel) Show(listener);
        if (callback) callback(choice);
    });
}

}   // namespace game::ADTool
