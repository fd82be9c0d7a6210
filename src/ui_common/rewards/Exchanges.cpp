#include "ui_common/rewards/Exchanges.h"

#include "data/items/SimDataManager.h"
#include "data/player/PlayerManager.h"
#include "framework/log/Debugger.h"
#include "framework/table/Rows.h"
#include "tables/ActivityExchangeCfg.h"
#include "ui_common/rewards/RewardTools.h"

#include <algorithm>

namespace game::CommonTools {

std::vector<ExchangeStruct> GetExchangeCfg(int activityType) {
    std::vector<ExchangeStruct> exchanges;
    for (const ActivityExchangeCfg& row : AllRows<ActivityExchangeCfg>()) {
        if (row.Activity != activityType) continue;
        const std::vector<RewardShow> rewards = RewardTools::GetRewardsByBagIDNew(row.Reward);
        if (rewards.size() != 1) {
            Debugger::LogError(LogKey::LE, "兑换", row.Id, "的兑换奖励的奖励类型数量不为1");
            continue;
        }
        const int item = row.ExchangeItem[0], price = row.ExchangeItem[1];
        const int left = row.Type - PlayerManager::Ins().GetExchangeTimes(row.Id);
        const int held = SimDataManager::Ins().GetResItemNum(item);
        using enum EExchangeType;
        exchanges.push_back({.ID = row.Id,
                             .MaxTimes = row.Type,
                             .ResidueTimes = left,
                             .NeedHasNum = held,
                             .NeedShow = RewardTools::GetRewardShowById(item, price),
                             .RwdShow = rewards.front(),
                             .State = left <= 0 ? Empty : (held < price ? Disable : Able)});
    }
    return exchanges;
}

bool HasExchangebleByType(int activityType) {
    return std::ranges::count(GetExchangeCfg(activityType), EExchangeType::Able, &ExchangeStruct::State) > 0;
}

}   // namespace game::CommonTools
