#pragma once

#include "engine/core/Clock.h"
#include "engine/core/task/Life.h"
#include "features/ladder/season/ArenaSeasonPassTools.h"
#include "framework/manager/BaseManager.h"
#include "ui_common/rewards/DropBag.h"
#include "ui_common/rewards/PassRows.h"

namespace game {

struct CityProgress;
struct OrderExtData;

// The pass of the running ladder season. Battles give its experience item, which it turns into levels. Each level has a
// reward on the free track and one on the paid track. A new season clears everything.
class ArenaSeasonPassManager final : public BaseManager<ArenaSeasonPassManager> {
public:
    void Init() override;
    void OnFrame() override;
    void EnterScene(BaseScene*) override;
    void ExitScene(BaseScene*) override { _sceneLife.Renew(); }

    // Whether the pass is unlocked and belongs to the running season.
    bool CheckSeasonOpen();
    // Opens the pass of the running season, and closes that of another one. It happens every second by itself.
    void CheckUpdateSeason();
    // The level, and the experience towards the next one.
    CityProgress GetProgress();

    bool CheckSeasonBuy(ArenaSeasonPassLevel track);
    SeasonPassItem GetItem(const ArenaSeasonPassCfg& row, ArenaSeasonPassLevel track);
    bool CheckReceiveReward();   // whether anything can be claimed
    // Marks a reward as claimed and adds it to `rewards`, which the caller grants. Does nothing if it can't be claimed.
    void ReceiveReward(int level, ArenaSeasonPassLevel track, RewardMap& rewards);

    bool CanBuyLv(ArenaSeasonPassBuyLv kind);   // whether so many levels are left
    int GetMoneyBuyLvRemainTimes();
    // Raises the level, at most to the last one: some may have been reached since the purchase. The caller takes the
    // price.
    void CheckBuyLv(ArenaSeasonPassBuyLv kind);
    // Whether the order must be kept because it would give nothing now: the pass is closed, or the player has the track
    // or the last level.
    bool MustWait(const OrderExtData& extData);
    bool Delivery(const OrderExtData& extData);   // returns false for such an order, and for an invalid one

    // Reports a gained item to the analytics if it is the season's experience.
    void TrackExp(int itemId, int num, std::string_view reason);

private:
    void RefreshSeasonExp();

    engine::Life _sceneLife;
    engine::Ticker _second{1};
    int _shownSeasonId = 0;   // the one for which the city's button was last refreshed
};

}   // namespace game
