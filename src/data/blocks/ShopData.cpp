/*
 * Gives each box of the table its starting purchase count, video time and guarantee counters, and
 * replaces goods in the daily lists. The constructor reads ShopBoxCfg, so the tables must be
 * available before the block is created.
 */
#include "data/blocks/ShopData.h"

#include "data/record/DBNameConfig.h"
#include "engine/text/Date.h"
#include "framework/table/TableManager.h"
#include "framework/time/TimeManager.h"
#include "tables/ShopBoxCfg.h"

namespace game {
namespace {

constexpr int neverByAd = -1;   // an ADCD

// One zero for each guarantee, provided the first entry has at least two numbers. Two such entries
// give {0, 0}; a first entry of {0} gives an empty list.
std::vector<int> PityCounters(const ShopBoxCfg& box) {
    const bool hasRules = !box.BoxRewardLast.empty() && box.BoxRewardLast[0].size() > 1;
    return std::vector<int>(hasRules ? box.BoxRewardLast.size() : 0);
}

}   // namespace

ShopData::ShopData() : DataBlock(DBNameConfig::ShopDBName) {
    for (const TreasureBoxType type : engine::ValuesOf<TreasureBoxType>()) {
        const ShopBoxCfg* box = GetCfgByBoxType(type);
        if (!box) continue;
        BoxTimes.Edit().Set(int(type), box->BuyTimes);
        AdBoxTiming.Edit().Set(int(type), FirstAdTime(*box));
        BoxMultiLeast.Edit().Set(int(type), PityCounters(*box));
    }
}

// Replaces an existing good only. An index outside the list, negative ones included, makes at()
// throw.
const ShopData::Goods& ShopData::UpdateGoods(int index, DailyShopItem goods, EDailyShopType type) {
    Property<Goods>& list = GoodsOf(type);
    list.Edit().at(size_t(index)) = std::move(goods);
    return list;
}

const ShopBoxCfg* ShopData::GetCfgByBoxType(TreasureBoxType boxType) {
    for (const ShopBoxCfg& row : TableManager::Ins().GetTable<ShopBoxCfg>())
        if (row.BoxType == int(boxType)) return &row;
    return nullptr;
}

std::string ShopData::FirstAdTime(const ShopBoxCfg& box) {
    engine::Date date = TimeManager::GetCurDateTime();
    if (box.ADCD == neverByAd) date.year += 10;
    // 2024-02-29 becomes 2034-02-29, which does not exist, so the 28th is used.
    if (!IsReal(date)) date.day = 28;   // February 29th
    return engine::WriteDate(date, "MM/dd/yyyy HH:mm:ss");
}

}   // namespace game
