#include "data/player/PlayerDB.h"
#include "data/record/DateList.h"
#include "data/save/LocalDataManager.h"
#include "features/purchases/Goods.h"
#include "features/task/SevenDayGift.h"
#include "features/task/SevenDayTaskWindow.h"
#include "features/task/TaskTool.h"
#include "framework/time/TimeManager.h"
#include "framework/ui/WindowKit.h"
#include "tables/ShopGiftPackCfg.h"

using namespace game;

namespace goods {

std::vector<PaidGood> FirstWeekGoods() {
    std::vector<PaidGood> goods;
    for (int day = 1; day <= TaskTool::SevenDays; ++day) {
        const ShopGiftPackCfg& gift = *SevenDayGift::GetGift(day)->Config;
        if (gift.Price[0] != SevenDayGift::Money) continue;
        const auto open = [day] {
            GetData<PlayerDB>().SevenUnlockTime =
                ToDateList(TimeManager::GetCurSeconds() - (day - 1) * engine::SecondsPerDay);
            ShowWindow<SevenDayTaskPresenter>();
        };
        const auto buy = [day] {
            GetWindow<SevenDayTaskPresenter>()->ClickSwitchBtn(day, SevenDayTab::Gift);
            Click("SevenDayTask", "action/btn_gift");
        };
        goods.push_back({gift.Price[1], "SevenDayTask", open, buy, BagGains(gift.Reward)});
    }
    return goods;
}

}   // namespace goods
