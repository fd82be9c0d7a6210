#include "data/blocks/ArenaSeasonPassData.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "features/ladder/season/ArenaSeasonPassManager.h"
#include "features/purchases/Goods.h"

using namespace game;

namespace goods {

namespace {

Gain Levels(int count) {
    return {"season pass level", [] { return GetData<ArenaSeasonPassData>().SeasonCurLv.Get(); }, count};
}

void OpenThePass() {
    GetData<PlayerDB>().MaxCupNum = std::max<int>(GetData<PlayerDB>().MaxCupNum, 1060);
    ArenaSeasonPassManager::Ins().CheckUpdateSeason();
}

}   // namespace

std::vector<PaidGood> SeasonGoods() {
    OpenThePass();
    const Gain track{"gold pass", [] { return int64_t(GetData<ArenaSeasonPassData>().AllBuy->size()); }};
    return {{12001, "ArenaSeasonPass", {}, [] { Click("ArenaSeasonPass", "btn_second"); }, {track}},
            {12002,
             "ArenaSeasonPass",
             {},
             [] { Click("ArenaSeasonPass", "BuyLvMain/ActMain/buy_10_money"); },
             {Levels(10)}}};
}

std::vector<PricedGood> PricedSeasonGoods() {
    OpenThePass();
    GetData<ArenaSeasonPassData>().AllBuy = {int(ArenaSeasonPassLevel::SeasonPassBase)};
    const auto levels = [](const std::string& button, int price, int count) {
        return PricedGood{.Name = button,
                          .ItemId = 100002,
                          .Price = price,
                          .Window = "ArenaSeasonPass",
                          .Open = {},
                          .Button = "ArenaSeasonPassWin/" + button,
                          .Tip = "TIPS_PURCHASE_FAIL",
                          .Gains = {Levels(count)},
                          .Choose = [] { Click("ArenaSeasonPass", "btn_buyLv"); }};
    };
    return {levels("buy_1", 100, 1), levels("buy_5", 450, 5), levels("buy_10_item", 800, 10)};
}

}   // namespace goods
