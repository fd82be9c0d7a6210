#pragma once

#include "framework/define/ItemsStruct.h"
#include "framework/ui/BasePersenter.h"
#include "framework/ui/BaseView.h"

#include <functional>

namespace game {

// Sells some of an item for gold. Arguments: std::function<void()> for after the sale or none, the ItemsStruct to sell
// from. It opens where the player has tapped.
class GoodsTipsPresenter final : public BasePersenter {
public:
    void OnOpened(const engine::Args& args) override;
    void OnClosed() override { _callback = nullptr; }
    void OnCountChanged(int change);
    void Sell();

private:
    const ItemsCfg* _cfg = nullptr;
    int _held = 0, _curCount = 0;
    std::function<void()> _callback;
};

class GoodsTipsView final : public BaseView {
public:
    void SetUIConfig() override { SetConfig("GoodTipsWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;
    void OnClosed() override { _body->SetVisible(false); }

    void RefreshView(const ItemsCfg& item);
    void SetNumbers(int count, int price, bool canTakeLess, bool canTakeMore);

private:
    engine::UiComponent* _body = nullptr;
};

}   // namespace game
