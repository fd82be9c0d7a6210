#include "features/level/idle/AFKWindow.h"

#include "data/blocks/LevelData.h"
#include "data/save/LocalDataManager.h"
#include "engine/ui/control/Graph.h"
#include "engine/ui/control/ProgressBar.h"
#include "features/level/idle/AFKTool.h"
#include "features/level/idle/MainLevelPatrolWindow.h"
#include "features/progress/tree/DivineTreeManager.h"
#include "framework/time/TimeManager.h"
#include "framework/ui/WindowKit.h"
#include "tables/MapTitleCfg.h"
#include "tables/XLevelCfg.h"
#include "tables/XMonsterCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/hero/HeroLabel.h"
#include "ui_common/rewards/RewardList.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/CommonTools.h"

#include <algorithm>

namespace game {

namespace {

constexpr int secondsPerHour = 3600;
constexpr float bossScale = 65;

}   // namespace

void AFKPresenter::Open() {
    _time = _units = -1;
    View().SetBaseReward();
    View().SetMap();
    Refresh();
    CityEntries::Refresh("AFK");
}

void AFKPresenter::OnUpdate(float) { Refresh(); }

void AFKPresenter::OnClosed() { DivineTreeManager::Ins().RefreshReddot(); }

void AFKPresenter::OnClickGet() {
    if (AFKTool::GetUnits(false) > 0) AFKTool::CollectAFKRewards(false);
}

void AFKPresenter::OnClickQuick() { ShowWindow<MainLevelPatrolPresenter>(); }

// Follows the clock, which may jump while the window is open.
void AFKPresenter::Refresh() {
    const int time = AFKTool::ElapsedSeconds();
    if (std::exchange(_time, time) == time) return;
    View().UpdateTime(time);
    const int units = AFKTool::GetUnits(false);
    if (std::exchange(_units, units) != units) View().UpdateReward(AFKTool::GetAFkRewards(false));
}

void AFKView::OnCreated() {
    CloseOnClick("com_act/btn_close");
    OnClick("com_act/btn_get", &AFKPresenter::OnClickGet);
    OnClick("com_act/btn_quick", &AFKPresenter::OnClickQuick);
    Part("com_act/text_limit").SetTitle(Text("patrol_03", AFKTool::AccumulatedLimit() / secondsPerHour));
}

void AFKView::SetBaseReward() {
    const int unitsPerHour = secondsPerHour / AFKTool::RewardInterval();
    const AFKTool::BaseReward unit = AFKTool::GetCurBaseReward();
    Part("com_act/text_gold").SetTitle(std::to_string(unitsPerHour * unit.Gold) + "/h");
    Part("com_act/text_exp").SetTitle(std::to_string(unitsPerHour * unit.Exp) + "/h");
}

void AFKView::SetMap() {
    const int levelId = GetData<LevelData>().CurrentLevel;
    if (const auto* map = FindRow<MapTitleCfg>(levelId))
        Part("com_act/loader_map").SetIcon(PathDF::XCommon + map->Picture);
    const auto* level = FindRow<XLevelCfg>(levelId);
    if (!level || level->BossID.empty()) return;
    const XMonsterCfg& boss = GetRow<XMonsterCfg>(level->BossID.back());
    HeroTool::ShowModel(Part<engine::Graph>("com_act/graph_boss"), std::string("Monsters/").append(boss.MonsterModel),
                        bossScale * boss.Scale);
}

void AFKView::UpdateTime(int seconds) {
    const int limit = AFKTool::AccumulatedLimit(), untilFirst = AFKTool::RewardInterval() - seconds;
    Part("com_act/text_time2").SetTitle(seconds < limit ? CommonTools::Time2String(seconds, 3) : Text("patrol_07"));
    auto& hold = Part<engine::ProgressBar>("com_act/bar_time");
    hold.SetMax(limit);
    hold.SetValue(std::min(seconds, limit));
    engine::UiObject& collect = Part("com_act/btn_get");
    collect.SetTitle(untilFirst > 0 ? CommonTools::Time2String(untilFirst, 3) : Text("Common_Get"));
    collect.SetGreyed(untilFirst > 0);
}

// The best quality comes first.
void AFKView::UpdateReward(const RewardMap& rewards) {
    std::vector<RewardShow> shown = RewardTools::CommonItemDict2RewardShowList(rewards);
    std::ranges::sort(shown, {}, [](const RewardShow& reward) { return std::pair(-reward.Quality, reward.Id); });
    RewardList::Fill(Part<engine::List>("com_act/list_reward"), shown);
    Part("com_act/text_empty").SetVisible(rewards.empty());
}

}   // namespace game
