#pragma once

#include "features/shop/GiftPackTool.h"
#include "features/shop/pay/PayTool.h"
#include "framework/ui/Window.h"

#include <vector>

namespace game {

class EndlessGiftView;

// A chain of gifts that are taken one after the other: for free, for a video or for money.
class EndlessGiftPresenter final : public PresenterOf<EndlessGiftView>, public IPayListener {
public:
    static bool Delivery(const OrderExtData& extData);   // the order's text is the id of the gift
    // Grants and shows a gift, and advances the chain. The window may be closed.
    static void GetRewardSuccess(const ShopGiftPackCfg& cfg);
    // The cells of a list with two columns, in which every second row runs from right to left. An empty cell has no
    // Config.
    static std::vector<GiftStruct> GetGiftCfg(int partId);

    void OnOpened() override;
    void OnUpdate(float dt) override;
    void OnPaySuccess(const OrderExtData&) override {}

    void OnClickItem(int giftId);
};

class EndlessGiftView final : public ViewOf<EndlessGiftPresenter> {
public:
    void SetUIConfig() override;
    void OnCreated() override;

    void SetView(std::vector<GiftStruct> data, std::string_view titleKey, std::string_view desKey);
    void RefreshView();

private:
    void RenderListItem(int index, engine::UiComponent& cell);
    void RenderRewards(const GiftStruct& gift, engine::UiComponent& cell);
    void RenderButton(const ShopGiftPackCfg& gift, engine::UiComponent& button);
    const char* ArrowOf(int index) const;

    std::vector<GiftStruct> _data;
    int _curStall = 0;
};

}   // namespace game
