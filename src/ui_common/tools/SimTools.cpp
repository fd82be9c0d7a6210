#include "ui_common/tools/SimTools.h"

#include "data/items/SimDataManager.h"
#include "engine/core/Log.h"
#include "engine/core/Wait.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/language/LanguageManager.h"
#include "framework/table/TableManager.h"
#include "framework/ui/UIManager.h"
#include "tables/ItemsCfg.h"
#include "tables/MapTitleCfg.h"
#include "tables/QualityIconCfg.h"
#include "ui_common/dialogs/TipHudWindow.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/rewards/SeniorRewardWindow.h"

#include <fmt/format.h>

#include <algorithm>
#include <numeric>

namespace game::SimTools {

namespace {

constexpr double msBetweenRewardTips = 600;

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
            SimDataManager::Ins().ChangeResItemNum(id, count, reason, show.IsFly, start, show.IsUpSpring, true);
        else
            RewardTools::ReceiveCommonItem(id, reason, count);
    }
}

// First granted, then shown: what the player sees is his already.
std::vector<RewardShow> GrantForWindow(const ShowRewardStruct& show, std::string_view reason) {
    std::vector<RewardShow> rewards = GetRandomizedReward(show.RewardDic, show.IsMerge);
    RewardTools::RewardShowSortBySortId(rewards);
    if (show.IsAddRwd) RewardTools::ReceiveCommonItemDict(RewardTools::RewardShowList2CommonItemDict(rewards), reason);
    return rewards;
}

engine::Task<> ShowTipsInTurn(std::vector<std::string> tips) {
    for (std::string& text : tips) {
        ShowStringTipHud(Tip{.Content = std::move(text), .IsReward = true});
        co_await engine::Delay(msBetweenRewardTips);
    }
}

}   // namespace

std::vector<RewardShow> ShowReward(ShowRewardStruct show, std::string_view reason) {
    if (show.Type == ShowRewardType::FlyAnim) {
        if (show.IsAddRwd) GrantFlying(show, reason);
        return {};
    }
    std::vector<RewardShow> rewards = GrantForWindow(show, reason);
    ZaveDedi::UIMgr().ShowWindow<RewardPopPresenter>({rewards, std::move(show.Callback)});
    for (const RewardShow& reward : rewards) ShowSeniorRewardTool::ShowSeniorReward(reward.Id);
    return rewards;
}

engine::Task<> ShowRewardAsync(ShowRewardStruct show, std::string reason) {
    if (show.Type == ShowRewardType::FlyAnim) {
        if (show.IsAddRwd) GrantFlying(show, reason);
        co_return;
    }
    const std::vector<RewardShow> rewards = GrantForWindow(show, reason);
    const engine::Completion<> closed =
        ZaveDedi::UIMgr().ShowWindowAsync<RewardPopPresenter>({rewards, std::move(show.Callback)});
    co_await closed;
    for (const RewardShow& reward : rewards) ShowSeniorRewardTool::ShowSeniorReward(reward.Id);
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
            shows.push_back(RewardTools::GetRewardShowById(id, std::accumulate(counts.begin(), counts.end(), 0)));
            continue;
        }
        for (const int count : counts) shows.push_back(RewardTools::GetRewardShowById(id, count));
    }
    return shows;
}

void ShowStringTipHud(Tip tip) {
    if (tip.LanguageId == "TIPS_PURCHASE_FAIL" || tip.LanguageId == "Tips_diamond_error_1")
        ZaveDedi::EventMgr().Send(EventConfig::PiggyBank::Check);
    UIManager& windows = ZaveDedi::UIMgr();
    auto* window = windows.GetWindow<TipHudPresenter>();
    (window ? *window : windows.ShowWindow<TipHudPresenter>()).AddShowContent(std::move(tip));
}

void ShowStringTipHud(std::string_view key) {
    ShowStringTipHud(Tip{.Content = LanguageManager::Ins().GetString(key), .LanguageId = std::string(key)});
}

void ShowRewardTips(std::vector<std::string> tips) { Detach(ShowTipsInTurn(std::move(tips))); }

std::pair<int, int> SubResCheck(const ItemsStruct& cost) {
    const int held = SimDataManager::Ins().GetResItemNum(cost.Id);
    return {std::min(held, cost.Num), std::max(0, cost.Num - held)};
}

std::pair<std::vector<ItemsStruct>, std::vector<ItemsStruct>> SubResListCheck(const std::vector<ItemsStruct>& costs) {
    std::vector<ItemsStruct> payable, lacking;
    for (const ItemsStruct& cost : costs) {
        const auto [canPay, lacks] = SubResCheck(cost);
        payable.push_back(lacks > 0 ? ItemsStruct{.Id = cost.Id, .Num = canPay} : cost);
        if (lacks > 0) lacking.push_back({.Id = cost.Id, .Num = lacks});
    }
    return {payable, lacking};
}

std::string GetFloorQualityBgIcon(int quality) {
    const auto* icons = TableManager::Ins().GetTableData<QualityIconCfg>(quality);
    return icons ? std::string(icons->TypeIcon) : std::string();
}

std::string GetCircleQualityBgIcon(int quality) {
    const auto* icons = TableManager::Ins().GetTableData<QualityIconCfg>(quality);
    return icons ? std::string(icons->TypeBgIcon) : std::string();
}

std::string_view GetQualityTextColor(int quality) {
    constexpr std::string_view colors[] = {"f9e3c6", "8cff65", "33ccff", "fb49fb", "ffba00", "ff5353"};
    return quality >= 1 && quality <= 6 ? colors[quality - 1] : "FFFFFF";
}

std::string GetQualityKey(int quality) { return fmt::format("item_quality_{}", quality); }

ChapterLevel GetBoxChapterLevel(int level) {
    for (const MapTitleCfg& chapter : TableManager::Ins().GetTable<MapTitleCfg>()) {
        const auto found = std::ranges::find(chapter.leveltype, level);
        if (found != chapter.leveltype.end()) return {chapter.ID, int(found - chapter.leveltype.begin()) + 1};
    }
    return {};
}

}   // namespace game::SimTools
