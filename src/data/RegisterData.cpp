/*
 * Connects the player's data to the module manager and the clock: it registers three managers,
 * sets two time hooks and adds three steps for a new day. The hooks and steps look up their
 * managers and data only when they are called, so no player data is read during registration
 * itself.
 */
#include "data/RegisterData.h"

#include "data/blocks/LevelData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/player/SettingManager.h"
#include "data/save/LocalDataManager.h"
#include "data/save/ServerDataManager.h"
#include "framework/manager/GameModuleManager.h"
#include "framework/table/TableManager.h"
#include "framework/time/TimeManager.h"
#include "tables/ShopGiftPackCfg.h"

namespace game {
namespace {

constexpr int limitedByDay = 2;   // ShopGiftPackCfg::LimitType

// Goes through the whole gift table and passes 0 as the times of each pack that is limited by day;
// packs with another limit are not touched.
void ResetDailyGifts(const NewDay&) {
    for (const ShopGiftPackCfg& gift : TableManager::Ins().GetTable<ShopGiftPackCfg>())
        if (gift.LimitType == limitedByDay) PlayerManager::Ins().UpdateGiftTimes(gift.ID, 0);
}

}   // namespace

void RegisterData() {
    GameModuleManager::Register<PlayerManager>();
    GameModuleManager::Register<SettingManager>();
    GameModuleManager::Register<SimDataManager>();

    TimeManager& time = TimeManager::Ins();
    TimeHooks::Ins().ServerTime = [] { return ServerDataManager::Ins().GetServerTime(); };
    TimeHooks::Ins().LastDay = [] { return GetData<PlayerDB>().LastLoginTime.Get(); };
    time.AddStep(DailyStep::Player, [](const NewDay&) { PlayerManager::Ins().DailyChange(); });
    time.AddStep(DailyStep::Levels, [](const NewDay&) { GetData<LevelData>().ResetPatrolTimes(); });
    time.AddStep(DailyStep::Gifts, ResetDailyGifts);
}

}   // namespace game
