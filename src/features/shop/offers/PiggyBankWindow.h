#pragma once

#include "features/shop/pay/PayTool.h"
#include "framework/ui/Window.h"

namespace game {

class PiggyBankView;
struct PiggyBankCfg;

// Shows the running piggy bank, and sells it once it is full.
class PiggyBankPresenter final : public PresenterOf<PiggyBankView>, public IPayListener {
public:
    // The order's text is the bank's row.
    static bool Delivery(const OrderExtData& extData);

    void OnOpened() override;
    void OnUpdate(float) override;
    void OnClosed() override { _isBuyClick = false; }

    void OnBuyClick();
    void OnPaySuccess(const OrderExtData&) override { Close(); }

private:
    const PiggyBankCfg* _bank = nullptr;   // null if none was running at the opening
    bool _isBuyClick = false;
};

class PiggyBankView final : public ViewOf<PiggyBankPresenter> {
public:
    void SetUIConfig() override { SetConfig("PiggyBankWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;

    void SetView(const PiggyBankCfg& bank, int percent);
    engine::Vector2 PigPlace() const;   // in units of the UI's root
};

}   // namespace game
