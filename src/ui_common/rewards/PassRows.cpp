#include "ui_common/rewards/PassRows.h"

#include "engine/core/Callback.h"
#include "engine/ui/control/List.h"
#include "engine/ui/control/ProgressBar.h"
#include "ui_common/rewards/RewardTools.h"

#include <fmt/format.h>

#include <algorithm>

namespace game {

SeasonPassState SeasonPassItem::State() const {
    if (IsFuncLock || !IsReached) return SeasonPassState::Lock;
    return IsTaken ? SeasonPassState::Received : SeasonPassState::CanReceive;
}

namespace PassRows {

namespace {

const char* PageOf(const SeasonPassItem& item) {
    if (item.IsFuncLock) return "unbought";
    if (!item.IsReached) return "lock";
    return item.IsTaken ? "received" : "ready";
}

}   // namespace

std::vector<ItemsStruct> RewardsOf(CfgArray<CfgArray<int>> idsAndCounts) {
    std::vector<ItemsStruct> rewards;
    for (const CfgArray<int>& reward : idsAndCounts) rewards.push_back({.Id = reward[0], .Num = reward[1]});
    return rewards;
}

bool IsTaken(const engine::OrderedMap<int, std::vector<int>>& claims, int level, int track) {
    const std::vector<int>* tracks = claims.Find(level);
    return tracks && std::ranges::count(*tracks, track) > 0;
}

int GetFocusIndex(const Levels& levels, int curLv) {
    size_t index = 0;
    for (size_t i = 0; i < levels.size() && levels[i].Lv <= curLv; ++i) {
        index = i;
        if (std::ranges::any_of(levels[i].AllItem, &SeasonPassItem::CanReceive)) break;
    }
    return int(index);
}

void FillLevel(engine::UiComponent& row, const Levels& levels, int index, int curLv, float firstLead,
               int levelsPerRow) {
    const int level = levels[size_t(index)].Lv;
    const bool isLast = size_t(index) + 1 == levels.size();
    row.Get("text_level").SetTitle(std::to_string(level));
    row.GetController("state").SetIndex(curLv < level);
    // The line ends at the player's level, and runs to the bottom once he has reached the last.
    const float lead = index == 0 ? firstLead : 0.5f;
    const float filled = std::clamp((float(curLv - level) / float(levelsPerRow) + lead) / (lead + 0.5f), 0.f, 1.f);
    row.Get("line_bar").SetScale(1, isLast && curLv >= level ? 1 : filled);
    if (engine::UiObject* divider = row.Child("line_cur"))
        divider->SetVisible(isLast || levels[size_t(index) + 1].Lv > curLv);
}

void FillTracks(engine::UiComponent& row, const SeasonPassStruct& level,
                const engine::Callback<void(const SeasonPassItem&, int)>& onTap) {
    for (const SeasonPassItem& item : level.AllItem) {
        auto& list = row.Get<engine::List>(fmt::format("list_{}", item.Track));
        list.ReturnAll();
        for (const ItemsStruct& reward : item.Reward) {
            engine::UiComponent& cell = list.TakeItem();
            FillCell(cell, item, reward);
            cell.SetClick([onTap, item, id = reward.Id] { onTap(item, id); });
        }
    }
}

void FillCell(engine::UiComponent& cell, const SeasonPassItem& item, const ItemsStruct& reward) {
    RewardShow show = RewardTools::GetRewardShowById(reward.Id, reward.Num);
    show.ShowMask = item.State() == SeasonPassState::Received;
    show.ShowLight = item.CanReceive();
    RewardTools::SetRewardLabel(cell, show, false);
    cell.GetController("state").SetPage(PageOf(item));
    cell.Get("unlockbg").SetVisible(!item.IsReached);
}

void FillExp(engine::ProgressBar& bar, int curLv, int curExp, int needExp) {
    bar.SetValue(needExp == 0 ? 0 : int64_t(curExp) * 100 / needExp);
    bar.Get("text_value").SetTitle(fmt::format("{}/{}", curExp, needExp));
    bar.Get("text_lv").SetTitle(std::to_string(curLv));
}

}   // namespace PassRows

}   // namespace game
