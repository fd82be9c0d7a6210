#pragma once

#include "features/shop/offers/FundTools.h"
#include "features/shop/pay/PayTool.h"
#include "framework/ui/Window.h"
#include "ui_common/city/ResourcesBar.h"

#include <optional>

namespace game {

class FundView;

// Shows one type of fund at a time. The player buys its two paid columns and claims its rewards here. FundTools has the
// rules.
class FundPresenter final : public PresenterOf<FundView>, public IPayListener {
public:
    void Open();
    void OnClosed() override;

    void SwitchType(int type);
    void Buy(FundLevel level);
    // The reward flies from `place`, in units of the UI's root.
    void OnRewardClick(int index, FundLevel level, engine::Vector2 place);
    void OnPaySuccess(const OrderExtData&) override;

private:
    void RefreshView(bool scrolls);

    int _curType = 1;
    FundLevel _buyLightType = FundLevel::FundBase;   // of the running purchase
};

class FundView final : public ViewOf<FundPresenter> {
public:
    void SetUIConfig() override { SetConfig("FundWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;

    void RefreshView(int type, PassRows::Levels milestones);
    void ScrollToFocus();
    void MoveHighlight(int type, bool isAnimated);
    void ShowBuyLight(FundLevel level);

private:
    void FillMilestone(int index, engine::UiComponent& item);
    void FillTabs(int selectedType);

    std::optional<ResourcesBar> _resBar;
    PassRows::Levels _data;
};

}   // namespace game
