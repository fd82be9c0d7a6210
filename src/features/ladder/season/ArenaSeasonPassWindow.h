#pragma once

#include "features/ladder/season/ArenaSeasonPassTools.h"
#include "features/shop/pay/PayTool.h"
#include "framework/ui/Window.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/city/ResourcesBar.h"
#include "ui_common/rewards/PassRows.h"

#include <optional>
#include <vector>

namespace game {

class ArenaSeasonPassView;

// The season pass: its levels with their rewards, and the purchase of the paid track and of levels. It closes when the
// season ends.
class ArenaSeasonPassPresenter final : public PresenterOf<ArenaSeasonPassView>, public IPayListener {
public:
    void Open();
    void OnUpdate(float) override;
    void OnClosed() override;

    void ReceiveReward(int level, ArenaSeasonPassLevel track);
    void OnGetAllReward();
    void OnBaseBtnClick();
    void BuyLv(ArenaSeasonPassBuyLv type);
    void OnPaySuccess(const OrderExtData&) override;

private:
    void RefreshView();
    void OnResourceChange();
    void OnBought();

    int64_t _seasonEnd = 0, _shownSecond = 0;
};

class ArenaSeasonPassView final : public ViewOf<ArenaSeasonPassPresenter> {
public:
    void SetUIConfig() override { SetConfig("ArenaSeasonPassWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;

    void SetSeason(std::string_view name, int dailyExp, std::string_view picture);
    void RefreshView(std::vector<SeasonPassStruct> rows, CityProgress progress, bool isBought, bool canBuyLv);
    void RefreshBuyLv(int moneyBuyRemains);
    void RefreshTime(std::string_view time) { Part("text_time").SetTitle(time); }
    void RefreshBuyViewShow(bool isShown);
    void ScrollToFocus();

private:
    void RefreshItem(int index, engine::UiComponent& row);

    std::vector<SeasonPassStruct> _data;
    int _curLv = 0;
    std::optional<ResourcesBar> _resBar;
};

}   // namespace game
