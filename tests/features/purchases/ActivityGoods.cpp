#include "data/blocks/EndlessGiftData.h"
#include "data/save/LocalDataManager.h"
#include "features/activity/OperationActivityManager.h"
#include "features/activity/gift/EndlessGiftPrice.h"
#include "features/activity/gift/EndlessGiftWindow.h"
#include "features/activity/pass/ActiveSeasonPassTools.h"
#include "features/purchases/Goods.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/ShopGiftPackCfg.h"

using namespace game;

namespace goods {

namespace {

OperationActivityManager& Activities() { return OperationActivityManager::Ins(); }

PaidGood Track(int moneyId, SeasonPassLevel track, const char* button) {
    return {.MoneyId = moneyId,
            .Window = "ActiveSeasonPass",
            .Open = [] { Activities().EnterActivityWithType(EActivityType::SeasonPass); },
            .Buy = [button] { Click("ActiveSeasonPass", button); },
            .Gains = {{button, [track] { return ActiveSeasonPassTools::CheckSeasonBuy(track); }}}};
}

PaidGood Gift(const ShopGiftPackCfg& gift, int cell) {
    return {.MoneyId = gift.Price[1],
            .Window = "EndlessGift",
            .Open =
                [stall = gift.Stall] {
                    GetData<EndlessGiftData>().Stall = stall;
                    Activities().EnterActivityWithType(EActivityType::EndlessGift);
                },
            .Buy =
                [cell] {
                    auto& list = GetWindow<EndlessGiftPresenter>()->View().Part<engine::List>("action/list");
                    Click(static_cast<engine::UiComponent*>(list.ItemAt(cell))->Get("btn"));
                },
            .Gains = BagGains(gift.Reward)};
}

}   // namespace

std::vector<PaidGood> ActivityGoods() {
    Activities().UpdateAllOperationActivites();
    std::vector<PaidGood> all = {
        Track(GameConfig::Purchase::SeasonPassBaseId, SeasonPassLevel::SeasonPassBase, "btn_second"),
        Track(GameConfig::Purchase::SeasonPassHighId, SeasonPassLevel::SeasonPassPremium, "btn_third")};
    const std::vector<GiftStruct> cells =
        EndlessGiftPresenter::GetGiftCfg(Activities().GetActivityInfo(EActivityType::EndlessGift).RoundID);
    for (size_t i = 0; i < cells.size(); ++i)
        if (cells[i].Config && EndlessGiftPrice(cells[i].Config->Price[0]) == EndlessGiftPrice::Money)
            all.push_back(Gift(*cells[i].Config, int(i)));
    return all;
}

}   // namespace goods
