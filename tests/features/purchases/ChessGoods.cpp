#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "features/purchases/Goods.h"
#include "framework/table/Rows.h"
#include "tables/MonthlyCardCfg.h"

namespace goods {

using namespace game;

std::vector<PaidGood> ChessGoods() {
    const auto gamesLeft = [] { return GetData<PlayerDB>().ChessVipCount.Get(); };
    std::vector<PaidGood> goods;
    for (const auto& [id, plan] : {std::pair(201, "week"), {202, "month"}, {203, "season"}}) {
        const MonthlyCardCfg& card = GetRow<MonthlyCardCfg>(id);
        goods.push_back({card.PriceId[1],
                         "ChessVip",
                         {},
                         [button = "action/btn_" + std::string(plan) + "/btn"] { Click("ChessVip", button); },
                         {{"chess VIP games", gamesLeft, card.Day}, ItemGain(card.BuyReward[0], card.BuyReward[1])}});
    }
    return goods;
}

}   // namespace goods
