#pragma once

#include "data/items/RewardType.h"
#include "data/record/DataBlock.h"
#include "engine/core/value/Enum.h"
#include "engine/core/value/Record.h"

#include <string>
#include <vector>

namespace game {

struct ShopBoxCfg;

// The boxes that the shop sells.
ENUM(TreasureBoxType, Any, Normal, Superior, Pet, SuperiorPet, DEF = 101, ATK, DEF_S, ATK_S, DEF_N, ATK_N, Merge_S,
     Merge_Superior, Merge_Normal)

// The two lists of goods that change every day.
ENUM(EDailyShopType, DailyShop = 1, DailyGift)

// What a good gives, as it is stored. The game reads only its id and number.
struct ShopReward {
    RewardType Type = RewardType::UnDefined;
    int Id = 0;
    int Number = 0;
    bool Selected = false;
    bool ShowMask = false;
    int RedDot = 0;
    bool ShowLight = false;
    int Rarity = 0;
    int Quality = 0;
    int QualityLv = 0;
    std::string Name{};
    std::string Icon{};
    int SortId = 1;
};
RECORD(ShopReward, Type, Id, Number, Selected, ShowMask, RedDot, ShowLight, Rarity, Quality, QualityLv, Name, Icon,
       SortId)

struct DailyShopItem {
    int ShopDayId = 0;                       // its ShopDayCfg row
    std::vector<ShopReward> RewardShows{};   // what the row's bag gave
    int Discount = 0;
    int Purchased = 0;   // how often
};
RECORD(DailyShopItem, ShopDayId, RewardShows, Discount, Purchased)

// Today's state of the shop. ShopManager owns the rules.
class ShopData : public DataBlock {
public:
    using Goods = std::vector<DailyShopItem>;

    ShopData();
    // By TreasureBoxType: how often the player may buy a box today, and how many were opened since each of its
    // guaranteed rewards.
    Property<engine::OrderedMap<int, int>> BoxTimes{this, "BoxTimes"};
    Property<engine::OrderedMap<int, std::vector<int>>> BoxMultiLeast{this, "BoxMultiLeast"};
    Property<int> DayOfYear{this, "DayOfYear", -1};
    // From when on a rewarded video opens the box: "MM/dd/yyyy HH:mm:ss" in UTC.
    Property<engine::OrderedMap<int, std::string>> AdBoxTiming{this, "AdBoxTiming"};
    Property<Goods> DailyShopGoods{this, "DailyShopGoods"};
    Property<Goods> DailyShopGifts{this, "DailyShopGifts"};

    void UpdateAllGoods(Goods goodsList, EDailyShopType type) { GoodsOf(type) = std::move(goodsList); }
    const Goods& UpdateGoods(int index, DailyShopItem goods, EDailyShopType type);

    // Returns null when the shop has no such box.
    static const ShopBoxCfg* GetCfgByBoxType(TreasureBoxType boxType);
    // The earliest time for a rewarded video; ten years ahead for a box that videos can't open.
    static std::string FirstAdTime(const ShopBoxCfg& box);

    // Nothing in the game calls these yet.
    void AddGoods(DailyShopItem goods, EDailyShopType type) { GoodsOf(type).Edit().push_back(std::move(goods)); }

private:
    Property<Goods>& GoodsOf(EDailyShopType type) {
        return type == EDailyShopType::DailyGift ? DailyShopGifts : DailyShopGoods;
    }
};

}   // namespace game
