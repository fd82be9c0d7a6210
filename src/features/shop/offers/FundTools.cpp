#include "features/shop/offers/FundTools.h"

#include "data/blocks/LevelData.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "features/shop/pay/PayTool.h"
#include "framework/define/GameConfig.h"
#include "framework/table/Rows.h"
#include "tables/ActivityFundCfg.h"

#include <algorithm>

namespace game::FundTools {

namespace {

SeasonPassItem ItemOf(const ActivityFundCfg& row, FundLevel level) {
    const CfgArray<int>& reward = level == FundLevel::FundFree   ? row.Free
                                  : level == FundLevel::FundBase ? row.Base
                                                                 : row.Advanced;
    return {.Lv = row.ID,
            .Track = int(level),
            .Reward = {{.Id = reward[0], .Num = reward[1]}},
            .IsFuncLock = level != FundLevel::FundFree && !PlayerManager::Ins().CheckFundBuy(row.Type, int(level)),
            .IsReached = GetCurPassLv() >= row.ID,
            .IsTaken = PassRows::IsTaken(GetData<PlayerDB>().AllFundReceive->Get(row.Type), row.ID, int(level))};
}

}   // namespace

int GetCurPassLv() { return GetData<LevelData>().CurrentLevel - 1; }

std::vector<int> GetConfigType() {
    engine::OrderedSet<int> types;
    for (const ActivityFundCfg& row : AllRows<ActivityFundCfg>()) types.Add(row.Type);
    return types.Keys();
}

std::vector<int> GetUnlockConfigType() {
    std::vector<int> types = GetConfigType();
    std::erase_if(types, [](int type) { return PlayerManager::Ins().CheckFundBtnState(type) == BtnState::Lock; });
    return types;
}

std::vector<const ActivityFundCfg*> GetFundConfig(int type) {
    std::vector<const ActivityFundCfg*> rows;
    for (const ActivityFundCfg& row : AllRows<ActivityFundCfg>())
        if (row.Type == type) rows.push_back(&row);
    return rows;
}

int GetFundPriceId(int type, FundLevel level) { return type * 1000 + int(level); }

bool CheckRedDot() {
    return std::ranges::any_of(GetUnlockConfigType(),
                               [](int type) { return PlayerManager::Ins().CheckReceiveReward(type); });
}

PassRows::Levels GetMilestones(int type) {
    PassRows::Levels milestones;
    for (const ActivityFundCfg* row : GetFundConfig(type)) {
        SeasonPassStruct& milestone = milestones.emplace_back(SeasonPassStruct{row->ID});
        for (const FundLevel level : engine::ValuesOf<FundLevel>()) milestone.AllItem.push_back(ItemOf(*row, level));
    }
    return milestones;
}

bool Delivery(const OrderExtData& extData) {
    const std::vector<int> fields = PayTool::ReadNumbers(extData.Ext, 1);
    if (fields.empty()) return false;
    // Old orders, from when there was only one type, have other ids.
    int priceId = fields[0];
    if (priceId == GameConfig::Purchase::FundBaseMoneyId) priceId = GetFundPriceId(1, FundLevel::FundBase);
    if (priceId == GameConfig::Purchase::FundPremiumMoneyId) priceId = GetFundPriceId(1, FundLevel::FundPremium);
    for (const int type : GetConfigType())
        for (const FundLevel level : {FundLevel::FundBase, FundLevel::FundPremium}) {
            if (priceId != GetFundPriceId(type, level)) continue;
            PlayerManager::Ins().BuyFund(type, int(level));
            return true;
        }
    return false;
}

}   // namespace game::FundTools
