#include "features/shop/market/ShopManager.h"

#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/player/RankTool.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"
#include "features/shop/market/ShopPurchases.h"
#include "framework/table/Rows.h"
#include "tables/ShopBoxCfg.h"
#include "tables/ShopDayCfg.h"
#include "tables/ShopDiscountCfg.h"
#include "tables/ShopResourceCfg.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/RandomChoice.h"

#include <algorithm>

namespace game {

namespace {

template <class Row>
const Row& DrawByProbability(const std::vector<const Row*>& rows) {
    if (rows.size() == 1) return *rows[0];
    std::vector<int> weights;
    for (const Row* row : rows) weights.push_back(row->Probability);
    return *rows.at(size_t(CommonTools::WeightRandom(weights)));
}

int DrawDiscount() {
    std::vector<const ShopDiscountCfg*> rows;
    for (const ShopDiscountCfg& row : AllRows<ShopDiscountCfg>()) rows.push_back(&row);
    return DrawByProbability(rows).DiscountNum;
}

std::vector<ShopReward> RollReward(int bagId) {
    std::vector<ShopReward> rewards;
    for (const RewardShow& reward : RewardTools::GetRewardsByBagIDNew(bagId))
        rewards.push_back({.Type = reward.Type,
                           .Id = reward.Id,
                           .Number = reward.Number,
                           .Rarity = reward.Rarity,
                           .Quality = reward.Quality,
                           .Name = reward.Name,
                           .Icon = reward.Icon,
                           .SortId = reward.SortId});
    return rewards;
}

// Each slot offers one of its unlocked rows of the highest level.
ShopData::Goods RollGoods(const ShopManager& shop, EDailyShopType type) {
    engine::OrderedMap<int, std::vector<const ShopDayCfg*>> slots;
    for (const ShopDayCfg& row : AllRows<ShopDayCfg>()) {
        if (row.ShopCategory != int(type) || !shop.GetShopLockType(row.ShopType)) continue;
        std::vector<const ShopDayCfg*>& rivals = slots[row.ShopID];
        if (!rivals.empty() && row.ShopLv > rivals[0]->ShopLv) rivals.clear();
        if (rivals.empty() || row.ShopLv == rivals[0]->ShopLv) rivals.push_back(&row);
    }
    ShopData::Goods goods;
    for (const auto& [slot, rivals] : slots) {
        const ShopDayCfg& row = DrawByProbability(rivals);
        goods.push_back({.ShopDayId = row.ID,
                         .RewardShows = RollReward(row.ShopGoods),
                         .Discount = row.Discount != 0 ? row.Discount : DrawDiscount()});
    }
    return goods;
}

}   // namespace

void ShopManager::Init() {
    RepairAdTimes();
    AlignBoxesWithTable();
}

void ShopManager::EnterScene(BaseScene*) {
    if (GetData<ShopData>().DailyShopGifts->empty()) ShopDataDailyReset();
}

void ShopManager::ShopDataDailyReset() {
    auto& data = GetData<ShopData>();
    for (const EDailyShopType type : engine::ValuesOf<EDailyShopType>())
        data.UpdateAllGoods(RollGoods(*this, type), type);
    for (const TreasureBoxType type : engine::ValuesOf<TreasureBoxType>())
        if (const ShopBoxCfg* box = ShopData::GetCfgByBoxType(type)) data.BoxTimes.Edit().Set(int(type), box->BuyTimes);
}

const ShopData::Goods& ShopManager::GetDailyShopGoods(EDailyShopType type) const {
    const auto& data = GetData<ShopData>();
    return type == EDailyShopType::DailyShop ? data.DailyShopGoods.Get() : data.DailyShopGifts.Get();
}

void ShopManager::BuyGoods(int index, EDailyShopType type) {
    DailyShopItem item = GetDailyShopGoods(type).at(size_t(index));
    ++item.Purchased;
    GetData<ShopData>().UpdateGoods(index, std::move(item), type);
    ++GetData<PlayerDB>().BuyShopGoogdsTimes;
}

bool ShopManager::GetShopLockType(int shopType) const { return RankTool::GetRankPre() >= shopType; }

bool ShopManager::IsShowShopRedDot() const {
    if (ShopPurchases::GetDiamondOffer().IsLeft() || ShopPurchases::GetGoldOffer().IsFree || IsAnyAdReady())
        return true;
    return std::ranges::any_of(AllRows<ShopBoxCfg>(), [](const ShopBoxCfg& box) {
        return SimDataManager::Ins().GetResItemNum(box.OpenProp) > 0;
    });
}

std::vector<const ShopResourceCfg*> ShopManager::GetCfgByType(ShopResType type) {
    std::vector<const ShopResourceCfg*> rows;
    for (const ShopResourceCfg& row : AllRows<ShopResourceCfg>())
        if (row.ShopType == int(type)) rows.push_back(&row);
    return rows;
}

std::vector<const ShopResourceCfg*> ShopManager::GetUnlocked(ShopResType type) const {
    std::vector<const ShopResourceCfg*> rows = GetCfgByType(type);
    std::erase_if(rows, [this](const ShopResourceCfg* row) { return !GetShopLockType(row->UnlockRank); });
    return rows;
}

int ShopManager::GetGoldShopNum(const ShopResourceCfg* cfg) {
    if (cfg) return cfg->ResourceNum[1];
    for (const ShopResourceCfg* row : GetCfgByType(ShopResType::Gold))
        if (row->ResourceType == int(EShopPayType::AD)) return row->ResourceNum[1];
    engine::Log(engine::LogLevel::Error, "ShopResourceCfg == null");
    return 0;
}

}   // namespace game
