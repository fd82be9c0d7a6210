#pragma once

#include "features/shop/market/ShopManager.h"
#include "framework/ui/Window.h"

namespace game {

class ShopBoxDetailView;

// Lists the heroes that a box of the shop can hold.
class ShopBoxDetailPresenter final : public PresenterOf<ShopBoxDetailView> {
public:
    void Open(TreasureBoxType type);
};

class ShopBoxDetailView final : public ViewOf<ShopBoxDetailPresenter> {
public:
    void SetUIConfig() override { SetConfig("ShopBoxDetailWin", UILayer::PopWin, CacheTime::Max); }
    void OnCreated() override;
    void ShowBoxPool(const std::vector<BoxPoolShow>& pools);

private:
    void FillGroup(const BoxPoolShow& pool, engine::UiComponent& group);
};

}   // namespace game
