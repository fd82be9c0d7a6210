#pragma once

#include "features/shop/pay/PayTool.h"
#include "framework/ui/Window.h"
#include "net/sdk/ISSDK.h"

#include <optional>

namespace game {

class ChapterAchievementView;
struct ShopGiftPackCfg;

// Presents one of the shop's chapter gifts on its own. Nothing in the game opens it.
class ChapterAchievementPresenter final : public PresenterOf<ChapterAchievementView>,
                                          public IPayListener,
                                          public IIsRewardedVideo {
public:
    static void GetReward(const ShopGiftPackCfg& gift);
    // The order's text is "money template;gift".
    static bool Delivery(const OrderExtData& extData);

    void Open(std::optional<int> giftId);
    void Buy();
    void OnPaySuccess(const OrderExtData&) override { Close(); }
    void OnRewardedVideoAdRewarded(const std::string&, const std::string&, int, bool) override;

private:
    void PayWithMoney();

    const ShopGiftPackCfg* _cfg = nullptr;
};

class ChapterAchievementView final : public ViewOf<ChapterAchievementPresenter> {
public:
    void SetUIConfig() override { SetConfig("ChapterAchievementWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;
    void SetView(const ShopGiftPackCfg& gift);

private:
    void HideWin();
};

}   // namespace game
