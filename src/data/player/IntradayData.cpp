#include "data/player/IntradayData.h"

#include "data/blocks/TechnologyData.h"
#include "data/player/PlayerDB.h"
#include "data/record/DBNameConfig.h"
#include "data/save/LocalDataManager.h"

namespace game {

IntradayData::IntradayData() : DataBlock(DBNameConfig::IntradayData) {}

void IntradayData::ResetData() {
    const PlayerDB& player = GetData<PlayerDB>();
    const TechnologyData& technology = GetData<TechnologyData>();

    Recharge = player.RechageAmount;
    DailyChallengeTimes = player.DailyChallengeTimes;
    PatrolTimes = player.PatrolTimes;
    HeroCombineTimes = player.HeroCombineTimes;
    GetMainLevelBoxTimes = 0;
    WatchAdvertisementTimes = player.WatchAdvertisementTimes;
    LoginDays = player.LoginDays - 1;
    KillMonsterNum = player.KillMonsterNum;
    BuyShopGoodsTimes = player.BuyShopGoogdsTimes;
    CompleteTimes = player.CompleteTimes;
    TalentCount = int(technology.UnLockNormalTechs->size() + technology.UnLockSpecialTechs->size());
    GetItemsNum = player.GetItmesNum;
    OpenTreasureBoxTimes = player.OpenTreasureBoxTimes;
    HeroUpgradeTimes = player.HeroUpgradeTimes;
    CostItemsNum = player.CostItemsNum;
    FruitComposeTimes = player.FruitComposeTimes;
    HeroComposeTimes = player.HeroComposeTimes;
}

}   // namespace game
