#pragma once

#include "features/shop/pay/PayTool.h"
#include "framework/ui/Window.h"

namespace game {

class ChessVipView;

// Sells the three chess VIP cards. Each adds to PlayerDB::ChessVipCount, the number of games whose points are doubled.
class ChessVipPresenter final : public PresenterOf<ChessVipView>, public IPayListener {
public:
    // The order's text is the card's row in MonthlyCardCfg.
    static bool Delivery(const OrderExtData& extData);

    void Open() { RefreshView(); }
    void OnClosed() override;
    void Buy(int cardId);
    void OnPaySuccess(const OrderExtData&) override { RefreshView(); }

private:
    void RefreshView();
};

class ChessVipView final : public ViewOf<ChessVipPresenter> {
public:
    void SetUIConfig() override { SetConfig("ChessVipWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;
    void SetGamesLeft(int games);
};

}   // namespace game
