#pragma once

#include "data/items/RewardShow.h"
#include "features/ladder/season/ArenaSeasonPassTools.h"
#include "features/shop/pay/PayTool.h"
#include "framework/ui/Window.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/city/ResourcesBar.h"

#include <optional>
#include <vector>

namespace game {

class ArenaSeasonPassView;

// The reward of one level on one track.
struct ArenaSeasonPassItem {
    std::vector<RewardShow> Reward;
    ArenaSeasonPassState State = ArenaSeasonPassState::Lock;
    bool IsFuncLock = false;   // the track has not been bought
};

struct ArenaSeasonPassStruct {
    int Lv = 0;
    std::vector<ArenaSeasonPassItem> AllItem;   // by track
};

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
    // Returns the index of the first row with something to claim, or else that of the player's level.
    int RefreshView();
    void OnResourceChange();
    void OnBought();

    int64_t _seasonEnd = 0, _shownSecond = 0;
};

class ArenaSeasonPassView final : public ViewOf<ArenaSeasonPassPresenter> {
public:
    void SetUIConfig() override { SetConfig("ArenaSeasonPassWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;

    void SetSeason(std::string_view name, std::string_view picture);
    void RefreshView(std::vector<ArenaSeasonPassStruct> rows, CityProgress progress, bool isBought, bool canBuyLv);
    void RefreshBuyLv(int diamonds, int moneyBuyRemains);
    void RefreshTime(std::string_view time) { Part("text_time").SetTitle(time); }
    void RefreshBuyViewShow(bool isShown);
    void ScrollView(int index);

private:
    void RefreshItem(int index, engine::UiComponent& item);
    void FillTrack(engine::UiComponent& item, const ArenaSeasonPassStruct& row, ArenaSeasonPassLevel track);

    std::vector<ArenaSeasonPassStruct> _data;
    int _curLv = 0;
    std::optional<ResourcesBar> _resBar;
};

}   // namespace game
