#include "data/save/LocalDataManager.h"
#include "engine/core/Callback.h"
#include "features/purchases/Goods.h"
#include "features/shop/MonthCardTool.h"
#include "features/shop/market/ShopWindow.h"
#include "framework/time/TimeManager.h"
#include "framework/ui/WindowKit.h"
#include "tables/MonthlyCardCfg.h"
#include "tables/RankBoxCfg.h"
#include "tables/ShopBoxCfg.h"
#include "tables/ShopDayCfg.h"
#include "tables/ShopGiftPackCfg.h"
#include "tables/ShopResourceCfg.h"
#include "ui_common/rewards/RewardTools.h"

#include <fmt/format.h>

using namespace game;

namespace goods {

namespace {

enum { Gold = 100001, Diamond = 100002 };

engine::Callback<void()> ClickInShop(std::string path) {
    return [path] { Click("Shop", "com_shop/" + path); };
}

engine::Callback<void()> OpenSection(EShopModule section) {
    return [section] { ShowWindow<ShopPresenter>(int(section)); };
}

// Calls `see` with each row of ShopResource and the path of its card.
void ForEachResource(const engine::Callback<void(const ShopResourceCfg&, std::string)>& see) {
    const char* const stalls[] = {"com_diamond", "com_gold", "com_key", "com_chest"};
    for (int type = 1; type <= 4; ++type)
        for (int place = 0; const ShopResourceCfg* row : ShopManager::GetCfgByType(ShopResType(type)))
            see(*row, fmt::format("{}/list/good{}", stalls[type - 1], place++));
}

std::vector<Gain> GainsOf(const RewardMap& rewards) {
    std::vector<Gain> gains;
    for (const auto& [id, count] : rewards) {
        // A chest opens at once, and only its gold is certain.
        const bool isChest = RewardTools::GetRewardTypeById(id) == RewardType::TreasureChest;
        gains.push_back(isChest ? ItemGain(Gold, GetRow<RankBoxCfg>(id).NormalReward) : ItemGain(id, count));
    }
    return gains;
}

std::vector<Gain> GainsOf(const ShopResourceCfg& row) {
    std::vector<Gain> gains{ItemGain(row.ResourceNum[0], row.ResourceNum[1])};
    if (row.ExtraType != 0) gains.push_back(ItemGain(row.ExtraReward[0], row.ExtraReward[1]));
    return gains;
}

// Puts the row into the second slot of today's list, at 70 % of its price.
engine::Callback<void()> OfferToday(const ShopDayCfg& row, const RewardMap& rewards) {
    return [id = row.ID, type = EDailyShopType(row.ShopCategory), reward = *rewards.begin()] {
        GetData<ShopData>().UpdateGoods(1, {id, {{.Id = reward.Key, .Number = reward.Value}}, 7}, type);
        ShowWindow<ShopPresenter>();
    };
}

Gain CardDays(MonthCardType type, int days) {
    const auto read = [type] {
        const int64_t seconds = std::max<int64_t>(0, MonthCardTool::GetDeadline(type) - TimeManager::GetCurSeconds());
        return (seconds + engine::SecondsPerDay / 2) / engine::SecondsPerDay;
    };
    return {fmt::format("days of card {}", int(type)), read, days};
}

void Append(std::vector<Gain>& gains, const std::vector<Gain>& more) {
    gains.insert(gains.end(), more.begin(), more.end());
}

}   // namespace

std::vector<PaidGood> ShopGoods() {
    std::vector<PaidGood> goods;
    ForEachResource([&](const ShopResourceCfg& row, std::string card) {
        if (row.ResourceType == int(EShopPayType::Pay))
            goods.push_back({row.Price[0], "Shop", {}, ClickInShop(card), GainsOf(row)});
    });
    for (const GiftStruct& gift : GiftPackTool::GetGiftCfg(int(EGiftType::ChapterGift), false, false))
        if (gift.Config->Price[0] == 1)
            goods.push_back({gift.Config->Price[1],
                             "Shop",
                             {},
                             ClickInShop(fmt::format("com_chapter_gift/list_gift/gift{}/btn_buy", gift.Id)),
                             BagGains(gift.Config->Reward)});
    for (const ShopDayCfg& row : AllRows<ShopDayCfg>()) {
        if (row.ShopCategory != int(EDailyShopType::DailyGift)) continue;
        const RewardMap rewards = DropBag::Of(row.ShopGoods).Roll();
        goods.push_back(
            {row.Price, "Shop", OfferToday(row, rewards), ClickInShop("com_daily_gift/list/good1"), GainsOf(rewards)});
    }
    return goods;
}

std::vector<PaidGood> MonthCardGoods() {
    using enum MonthCardDurationType;
    std::vector<PaidGood> goods;
    for (const MonthCardType type : {MonthCardType::Diamond, MonthCardType::AD})
        for (const auto& [length, plan] : {std::pair(Week, "week"), {Month, "month"}, {Season, "season"}}) {
            const MonthlyCardCfg& row = MonthCardTool::GetCardCfg(type, length);
            const std::string window = type == MonthCardType::AD ? "AdMonthCard" : "MonthCard";
            goods.push_back({row.PriceId[1],
                             window,
                             {},
                             [window, button = fmt::format("action/btn_{}/btn", plan)] { Click(window, button); },
                             {CardDays(type, row.Day), ItemGain(row.BuyReward[0], row.BuyReward[1])}});
        }
    Append(goods[0].Gains, GainsOf(MonthCardTool::GetDayRewards(1)));   // the first Diamond card pays for today
    return goods;
}

std::vector<PricedGood> PricedShopGoods() {
    const std::string confirm = "ShopPopWin/com_firm/btn_confirm", tooFew = "Tips_item_error_1";
    std::vector<PricedGood> goods;
    ForEachResource([&](const ShopResourceCfg& row, std::string card) {
        if (row.ResourceType != int(EShopPayType::Res)) return;
        const bool isChest = row.ShopType == int(ShopResType::Chest);
        const Gain chestShown{"chest", [] { return ZaveDedi::UIMgr().GetWindowWithName("BoxReward") != nullptr; }};
        goods.push_back({card,
                         row.Price[0],
                         row.Price[1],
                         "Shop",
                         {},
                         isChest ? "ShopPopWin/com_box_pop/btn_confirm" : confirm,
                         tooFew,
                         false,
                         isChest ? std::vector{chestShown} : GainsOf(row),
                         ClickInShop(card)});
    });
    for (const ShopDayCfg& row : AllRows<ShopDayCfg>()) {
        if (row.ShopCategory != int(EDailyShopType::DailyShop) || row.CurrencyType == int(ShopCurrency::Free)) continue;
        const Gain counted{"bought today", [] { return GetData<ShopData>().DailyShopGoods->at(1).Purchased; }};
        goods.push_back({fmt::format("daily good {}", row.ID),
                         row.CurrencyType == int(ShopCurrency::Gold) ? Gold : Diamond,
                         row.Price * 7 / 10,
                         "Shop",
                         OfferToday(row, DropBag::Of(row.ShopGoods).Roll()),
                         confirm,
                         tooFew,
                         false,
                         {counted},
                         ClickInShop("com_daily_goods/list/good1")});
    }

    const auto& captain = GetRow<ShopGiftPackCfg>(602);
    const auto turnPage = [] {
        GetWindow<ShopPresenter>()->View().Part<engine::List>("com_shop/com_chapter_gift/list_gift").SetPage(1);
    };
    goods.push_back({"chapter gift", captain.Price[0], captain.Price[1], "Shop", OpenSection(EShopModule::ChapterGift),
                     "ShopWin/gift602/btn_buy", "", true, BagGains(captain.Reward), turnPage});

    struct Box {
        TreasureBoxType Type;
        const char* Button;
        int Times;
    };
    for (const Box box : {Box{TreasureBoxType::Merge_S, "box_s/btn_open", 1},
                          {TreasureBoxType::Merge_S, "box_s/btn_open10", 10},
                          {TreasureBoxType::Merge_Normal, "box_normal/btn_open", 1},
                          {TreasureBoxType::Merge_Superior, "box_superior/btn_open", 1}}) {
        const ShopBoxCfg& row = *ShopData::GetCfgByBoxType(box.Type);
        goods.push_back({box.Button,
                         row.OpenProp,
                         box.Times,
                         "Shop",
                         OpenSection(EShopModule::Box),
                         std::string("ShopWin/") + box.Button,
                         "SHOP_Hero_BOX_TIP",
                         false,
                         {ItemGain(row.NormalReward[0][0], row.NormalReward[0][1] * box.Times)}});
    }

    const auto& card = GetRow<MonthlyCardCfg>(100);
    goods.push_back({"card exchange",
                     card.PriceId[1],
                     card.PriceId[2],
                     "MonthCardExchange",
                     {},
                     "MonthCardExchangeWin/btn_receive",
                     tooFew,
                     true,
                     GainsOf(MonthCardTool::GetDayRewards(1))});
    goods.back().Gains.push_back(CardDays(MonthCardType::Diamond, card.Day));
    return goods;
}

}   // namespace goods
