// The target of each kind of task, and how much of it the player has done when the task is created.

#include "data/blocks/LevelData.h"
#include "data/blocks/MainTaskData.h"
#include "data/blocks/PastWarsData.h"
#include "data/blocks/TechnologyData.h"
#include "data/hero/HeroSystemData.h"
#include "data/hero/HeroTool.h"
#include "data/player/IntradayData.h"
#include "data/player/PlayerDB.h"
#include "data/record/DateList.h"
#include "data/save/LocalDataManager.h"
#include "features/progress/tree/DivineTreeManager.h"
#include "features/task/TaskTool.h"
#include "framework/define/GameConfig.h"
#include "framework/table/Rows.h"
#include "framework/time/TimeManager.h"
#include "tables/TaskCfg.h"

#include <algorithm>

namespace game::TaskTool {

namespace {

using enum TaskType;
using Counts = engine::OrderedMap<int, int>;
namespace ItemId = GameConfig::ItemId;

// A lifetime counter, and where it stood when the day began.
struct Counter {
    // Now minus Morning is what was done today. With Now 120 and Morning 100, an Intraday task
    // starts at 20 and an AllTime task at 120. Where CounterOf fills in only Now, Morning stays 0
    // and nothing is subtracted.
    int64_t Now = 0, Morning = 0;
};

// The same for a counter that is kept by kind: the sum of the kinds for which `counts(wanted, kind)` holds.
Counter Sum(const Counts& now, const Counts& morning, int wanted, bool (*counts)(int, int)) {
    // Both sums run over the kinds found in `now`, so a kind that is only in `morning` adds
    // nothing to either.
    Counter sum;
    for (const auto& [kind, count] : now) {
        if (!counts(wanted, kind)) continue;
        sum.Now += count;
        sum.Morning += morning.Get(kind);
    }
    return sum;
}

// A wanted kind of 0 is a wildcard: (0, 3) and (3, 3) match, (3, 0) does not.
bool SameOrAny(int wanted, int kind) { return wanted == 0 || wanted == kind; }

// A need of 0 is raised to 1, so a day without any payment never counts: 0 cents fail and 1 cent
// is enough.
bool IsEnough(int64_t paid, int needAmount) { return paid >= std::max(needAmount, 1); }

// Counts the days that reach needAmount. With a need of 500, 300 paid today, a recharge of 200 and
// 600 paid yesterday, the result is 2 if firstDay is yesterday or earlier.
int PaidDaysFrom(int firstDay, int needAmount, int recharge) {
    const int today = TimeManager::GetCurDay();
    const Counts& paid = GetData<PlayerDB>().DailyRechage;
    // Today is judged by itself because only today gets the extra recharge. The sum is made in 64
    // bits so that it can't overflow an int.
    int days = IsEnough(int64_t(paid.Get(today)) + recharge, needAmount);
    // Today is skipped here, as it was counted above and would otherwise count twice.
    for (const auto& [day, cents] : paid) days += day != today && day >= firstDay && IsEnough(cents, needAmount);
    return days;
}

// The search starts at 1, so the result is 1 even if no shown hero belongs to the camp.
int HighestHeroLevel(int camp) {
    int highest = 1;
    for (const auto& hero : GetData<HeroSystemData>().ShownHeros())
        if (hero->IsOfCamp(EFilterType(camp))) highest = std::max(highest, hero->Lv);
    return highest;
}

// All tasks of the period but this one and those that are locked.
int OtherTasksOf(int period) {
    // Only 1 means daily; any other number is taken as weekly. The stored tasks below must be
    // chosen by the same test.
    const SubTaskType type = period == 1 ? SubTaskType::DailyTask : SubTaskType::WeeklyTask;
    const MainTaskData& data = GetData<MainTaskData>();
    const MainTaskData::Tasks& stored = period == 1 ? data.DailyTasks : data.WeeklyTasks;
    const auto isOpen = [&](int id) { return IsTaskOpen(type, id, stored.Get(id).IsCompleted == 1); };
    // The minus one takes off the asking task, which is in the same list and has to be open itself
    // for the number to be right. Five open tasks, this one included, give a target of 4.
    return int(std::ranges::count_if(GetTaskIDsByType(type), isOpen)) - 1;
}

// Gives the raw counter for a task; GetInitialProgress decides whether the morning value matters.
// Yes-or-no conditions become 0 or 1, which fits the target of 1 that GetTaskMaxProgress gives
// them.
Counter CounterOf(const TaskCfg& task) {
    const PlayerDB& player = GetData<PlayerDB>();
    const IntradayData& morning = GetData<IntradayData>();
    const auto spent = [&](int item) {
        return Counter{player.CostItemsNum->Get(item), morning.CostItemsNum->Get(item)};
    };
    const int p0 = Param(task, 0), p1 = Param(task, 1);
    switch (KindOf(task)) {
        case Level:
            // CurrentLevel has to be beyond p0: for p0 = 5, a current level of 5 gives 0 and 6
            // gives 1.
            return {GetData<LevelData>().CurrentLevel > p0};
        case LevelLayer: {
            const LevelData& levels = GetData<LevelData>();
            // The layer only matters on level p0 itself; once the player is past that level, any
            // layer counts as reached.
            return {levels.CurrentLevel > p0 || (levels.CurrentLevel == p0 && levels.MaxLayer >= p1)};
        }
        case HeroUpgrade:
            return {HighestHeroLevel(p0)};
        case GetItems:
            return {player.GetItmesNum->Get(p0), morning.GetItemsNum->Get(p0)};
        case PowerUpgrade: {
            const TechnologyData& owned = GetData<TechnologyData>();
            return {int64_t(owned.UnLockNormalTechs->size() + owned.UnLockSpecialTechs->size()), morning.TalentCount};
        }
        case Challenge:
            return {player.CompleteTimes, morning.CompleteTimes};
        case BuyShopGoods:
            return {player.BuyShopGoogdsTimes, morning.BuyShopGoodsTimes};
        case OpenTreasureBox:
            return Sum(player.OpenTreasureBoxTimes, morning.OpenTreasureBoxTimes, p1, CountsBox);
        case GoldCost:
            return spent(ItemId::Gold);
        case DiamondCost:
            return spent(ItemId::Diamond);
        case KillMonster:
            return {player.KillMonsterNum, morning.KillMonsterNum};
        case Login:
            return {player.LoginDays, morning.LoginDays};
        case ConsumeTicket:
            return spent(ItemId::Ticket);
        case WatchAdvertisement:
            return {player.WatchAdvertisementTimes, morning.WatchAdvertisementTimes};
        case HeroUpgradeTimes:
            return Sum(player.HeroUpgradeTimes, morning.HeroUpgradeTimes, p1, SameOrAny);
        case DailyChallenge:
            return {player.DailyChallengeTimes, morning.DailyChallengeTimes};
        case PastWars:
            return {GetData<PastWarsData>().GetWarIndex(p0) >= p1};
        case Recharge:
            return {player.RechageAmount, morning.Recharge};
        case AllPeriodTask:
            return {p0 == 1};   // the daily login task is complete before the new list exists
        case CumulativeRechargeDays:
            if (TaskInitType(task.RefreshType) == TaskInitType::Intraday)
                return {IsEnough(player.DailyRechage->Get(TimeManager::GetCurDay()), p0)};
            return {PaidDaysFrom(TimeManager::GetCurDay(), p0, 0)};
        case Patrol:
            return {player.PatrolTimes, morning.PatrolTimes};
        case CumulativeHeroLevel:
            return {HeroTool::GetCumulativeHeroLevel(p0)};
        case ActivateTree:
            return {DivineTreeManager::Ins().GetActivateTreeNum(p1)};
        case FruitAttach:
            return {DivineTreeManager::Ins().GetAttachedFruitNumByQuality(p1)};
        case FruitCompose:
            return Sum(player.FruitComposeTimes, morning.FruitComposeTimes, p1, SameOrAny);
        case HeroCompose:
            return Sum(player.HeroComposeTimes, morning.HeroComposeTimes, p1, SameOrAny);
        case HeroCombine:
            return {player.HeroCombineTimes, morning.HeroCombineTimes};
    }
    return {};
}

}   // namespace

// Picks the number that CounterOf's result is measured against, so the two switches must agree on
// the roles of p0 and p1. HeroUpgrade with (1, 40) has camp 1 and target 40; OpenTreasureBox with
// (3, 107) has target 3 and box kind 107.
int GetTaskMaxProgress(const TaskCfg& task) {
    switch (KindOf(task)) {
        case PowerUpgrade:
        case Challenge:
        case BuyShopGoods:
        case OpenTreasureBox:
        case GoldCost:
        case DiamondCost:
        case KillMonster:
        case Login:
        case ConsumeTicket:
        case WatchAdvertisement:
        case HeroUpgradeTimes:
        case DailyChallenge:
        case Recharge:
        case Patrol:
        case ActivateTree:
        case FruitAttach:
        case FruitCompose:
        case HeroCompose:
        case HeroCombine:
            return Param(task, 0);
        case HeroUpgrade:
        case GetItems:
        case CumulativeRechargeDays:
        case CumulativeHeroLevel:
            return Param(task, 1);
        case AllPeriodTask:
            // This target is counted anew at each call, so it can change when tasks open.
            return OtherTasksOf(Param(task, 0));
        case Level:
        case LevelLayer:
        case PastWars:
            break;
    }
    return 1;
}

// A Start task ignores everything done before and begins at 0, except for Login. The subtraction
// is made in 64 bits and then clamped, since lifetime counters such as spent gold can exceed an
// int.
int GetInitialProgress(const TaskCfg& task) {
    const auto rule = TaskInitType(task.RefreshType);
    if (rule == TaskInitType::Start) return KindOf(task) == Login;   // today counts as a login
    const Counter counter = CounterOf(task);
    return engine::ClampToInt(counter.Now - (rule == TaskInitType::Intraday ? counter.Morning : 0));
}

// Counts from the day of SevenUnlockTime, with `recharge` added to what is stored for today. A
// payment that is already stored must not be passed again, or it counts twice.
int GetCumulativeRechargeDays(int needAmount, int recharge) {
    return PaidDaysFrom(engine::DayNumber(FromDateList(GetData<PlayerDB>().SevenUnlockTime)), needAmount, recharge);
}

bool CountsBox(int wantedKind, int boxKind) {
    constexpr int superBox = 107, highBox = 108;
    // The combined kind is only understood on the wanted side: it matches boxes 107 and 108, while
    // any other number but 0 matches only itself.
    return SameOrAny(wantedKind, boxKind) ||
           (wantedKind == SuperOrHighBox && (boxKind == superBox || boxKind == highBox));
}

}   // namespace game::TaskTool
