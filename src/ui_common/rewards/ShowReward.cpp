#include "ui_common/rewards/ShowReward.h"

#include "data/items/SimDataManager.h"
#include "engine/math/Numbers.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/table/TableManager.h"
#include "framework/ui/UIManager.h"
#include "tables/ItemsCfg.h"
#include "tables/RewardPopTableCfg.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/rewards/SeniorRewardWindow.h"

#include <numeric>

namespace game::SimTools {

namespace {

const ItemsCfg* FindItem(int id) {
    const bool isItem = RewardTools::GetRewardTypeById(id) == RewardType::Item;
    return isItem ? TableManager::Ins().GetTableData<ItemsCfg>(id) : nullptr;
}

void GrantFlying(const ShowRewardStruct& show, std::string_view reason) {
    size_t i = 0;
    for (const auto& [id, count] : show.RewardDic) {
        const engine::Vector2 start = i < show.PosList.size() ? show.PosList[i] : engine::Vector2();
        ++i;
        if (FindItem(id))
            SimDataManager::Ins().ChangeResItemNum(id, count, reason,
                                                   {.FlyFrom = show.IsFly ? std::optional(start) : std::nullopt,
                                                    .IsUpSpring = show.IsUpSpring,
                                                    .IsShowSeniorReward = true});
        else
            RewardTools::ReceiveCommonItem(id, reason, count);
    }
}

// Grants before the window opens.
std::vector<RewardShow> GrantForWindow(const ShowRewardStruct& show, std::string_view reason) {
    std::vector<RewardShow> rewards = GetRandomizedReward(show.RewardDic, show.IsMerge);
    RewardTools::RewardShowSortBySortId(rewards);
    if (show.IsAddRwd) RewardTools::ReceiveCommonItemDict(RewardTools::RewardShowList2CommonItemDict(rewards), reason);
    return rewards;
}

}   // namespace

ShowRewardType GetShowRewardType(std::string_view pkgName, std::string_view key) {
    for (const RewardPopTableCfg& row : TableManager::Ins().GetTable<RewardPopTableCfg>())
        if (row.Win == pkgName && row.Child == key) return ShowRewardType::PopWin;
    return ShowRewardType::FlyAnim;
}

std::vector<RewardShow> ShowReward(ShowRewardStruct show, std::string_view reason, bool isAlwaysShown) {
    if (show.Type == ShowRewardType::FlyAnim) {
        if (show.IsAddRwd) GrantFlying(show, reason);
        return {};
    }
    std::vector<RewardShow> rewards = GrantForWindow(show, reason);
    ShowWindow<RewardPopPresenter>(rewards, std::move(show.Callback));
    ShowSeniorReward(rewards, isAlwaysShown);
    return rewards;
}

engine::Task<> ShowRewardAsync(ShowRewardStruct show, std::string reason, bool isAlwaysShown) {
    if (show.Type == ShowRewardType::FlyAnim) {
        if (show.IsAddRwd) GrantFlying(show, reason);
        co_return;
    }
    const std::vector<RewardShow> rewards = GrantForWindow(show, reason);
    const engine::Completion<> closed = ShowWindowAsync<RewardPopPresenter>(rewards, std::move(show.Callback));
    co_await closed;
    ShowSeniorReward(rewards, isAlwaysShown);
}

void ShowSeniorReward(const std::vector<RewardShow>& resList, bool isAlwaysShown) {
    for (const RewardShow& reward : resList) {
        const bool isOnce = ShowSeniorRewardTool::ShowTypeOf(reward.Id) == SeniorRewardShowType::Once;
        ShowSeniorRewardTool::ShowSeniorReward(reward.Id, isAlwaysShown && isOnce);
    }
}

std::vector<RewardShow> GetRandomizedReward(const RewardMap& rewardDic, bool isMerge) {
    engine::OrderedMap<int, std::vector<int>> countsById;   // each time that the id came up
    for (const auto& [id, count] : rewardDic) {
        const ItemsCfg* item = FindItem(id);
        if (!item || item->Type != GameConfig::ResourceType::RandomDrop) {
            countsById[id].push_back(count);
            continue;
        }
        for (int i = 0; i < count; ++i) {
            RewardMap found;
            DropBag::Of(item->TypePar[0]).Roll(found);
            for (const auto& [foundId, foundCount] : found) countsById[foundId].push_back(foundCount);
        }
    }
    std::vector<RewardShow> shows;
    for (const auto& [id, counts] : countsById) {
        const ItemsCfg* item = FindItem(id);
        if (isMerge || (item && item->Overlay == 1)) {
            const int64_t sum = std::accumulate(counts.begin(), counts.end(), int64_t(0));
            shows.push_back(RewardTools::GetRewardShowById(id, engine::ClampToInt(sum)));
            continue;
        }
        for (const int count : counts) shows.push_back(RewardTools::GetRewardShowById(id, count));
    }
    return shows;
}

}   // namespace game::SimTools
