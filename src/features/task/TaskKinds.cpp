/*
 * Describes how each kind of task counts: the event that moves it, what was done before, its
 * target, its title and where its button leads. MakeKind assembles these from small factories:
 * Adds, AddsOne and AddsSpent raise the progress, Becomes and BecomesNow work it out afresh, and
 * Lifetime and Spent read saved counters. GetTaskKind builds the table at its first call and then
 * hands out references to it. No entry holds the data of a single task; the task's two numbers
 * arrive as p0 and p1 with each call, so one entry serves all tasks of its kind.
 */
#include "features/task/TaskKinds.h"

#include "data/blocks/LevelData.h"
#include "data/blocks/MainTaskData.h"
#include "data/blocks/PastWarsData.h"
#include "data/blocks/TechnologyData.h"
#include "data/hero/HeroSystemData.h"
#include "data/hero/HeroTool.h"
#include "data/items/SimDataManager.h"
#include "data/player/IntradayData.h"
#include "data/player/PlayerDB.h"
#include "data/record/DateList.h"
#include "data/save/LocalDataManager.h"
#include "engine/text/Date.h"
#include "engine/text/Format.h"
#include "features/level/challenge/ChallengeTagWindow.h"
#include "features/progress/tech/TechLadder.h"
#include "features/progress/tree/DivineTreeDetailWindow.h"
#include "features/progress/tree/DivineTreeManager.h"
#include "features/shop/market/ShopWindow.h"
#include "features/task/TaskTool.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/language/Text.h"
#include "framework/table/Rows.h"
#include "framework/time/TimeManager.h"
#include "framework/ui/UIManager.h"
#include "tables/DivineTreeFruitCfg.h"
#include "tables/HeroCfg.h"
#include "tables/ItemsCfg.h"
#include "tables/TaskCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/city/MainTagWindow.h"
#include "ui_common/tools/SimTools.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <algorithm>
#include <map>

namespace game {

namespace {

using enum TaskType;
using std::to_string;
using Counter = TaskKind::Counter;
using Counts = engine::OrderedMap<int, int>;
using Texts = std::vector<std::string>;
namespace ItemId = GameConfig::ItemId;

// In a task's numbers 0 stands for any kind, so it matches whatever the event or the counter
// reports.
bool SameOrAny(int wanted, int kind) { return wanted == 0 || wanted == kind; }

// HighBox and NormalBox take their values from their position, 108 and 109, so a name put between
// them would shift them.
enum BoxKind { SuperBox = 107, HighBox, NormalBox, SuperOrHighBox = 201 };   // the last only exists for tasks

// A task for kind 201 accepts boxes 107 and 108 but not 109. The event and the saved counters of
// OpenTreasureBox both use this test, so old and new boxes are judged alike.
bool IsBoxOf(int wanted, int kind) {
    return SameOrAny(wanted, kind) || (wanted == SuperOrHighBox && (kind == SuperBox || kind == HighBox));
}

// Winning a later level also passes the earlier ones: for level 5, a win on 7 holds and a lost
// battle on 7 does not.
bool IsPassed(const OnTaskLevelFinish& end, int level) { return end.IsWin == 1 && end.LevelID >= level; }

// The minimum of 1 cent keeps days without payment from counting when the task asks for 0, which
// means any amount.
bool IsEnough(int64_t paid, int needAmount) { return paid >= std::max(needAmount, 1); }

// Today is always considered, even if firstDay lies after it; firstDay only limits the other
// recorded days.
int PaidDaysFrom(int firstDay, int needAmount, int recharge) {
    const int today = TimeManager::GetCurDay();
    const Counts& paid = GetData<PlayerDB>().DailyRechage;
    // The new payment is added to today's record before the test, so 300 stored and 200 new cents
    // together reach a need of 500.
    int days = IsEnough(int64_t(paid.Get(today)) + recharge, needAmount);
    // Each recorded day adds 0 or 1, however much was paid on it. Today is left out because it is
    // already in `days`.
    for (const auto& [day, cents] : paid) days += day != today && day >= firstDay && IsEnough(cents, needAmount);
    return days;
}

// Since the first week began. `recharge` is a payment that is not recorded yet.
int GetCumulativeRechargeDays(int needAmount, int recharge) {
    // SevenUnlockTime is turned into a day number so that it can be compared with the keys of the
    // daily payments.
    return PaidDaysFrom(engine::DayNumber(FromDateList(GetData<PlayerDB>().SevenUnlockTime)), needAmount, recharge);
}

// How many of the composed fruits or heroes have at least this quality.
template <class Row>
int64_t ComposedFrom(const Counts& result, int quality) {
    int64_t amount = 0;
    // Counts pieces, not different ids: two of quality 3 and one of quality 5 give 3 for quality
    // 3, and 1 for quality 4.
    for (const auto& [id, count] : result) amount += GetRow<Row>(id).Quality >= quality ? count : 0;
    return amount;
}

int64_t AmountOf(const OnTaskItemsChanged& change, int item) {
    int64_t amount = 0;
    // An item may appear several times in the list, and all its entries are added up. Negative
    // amounts count as 0, so they can't lower the progress.
    for (const ItemsStruct& each : change.resList) amount += each.Id == item ? std::max(each.Num, 0) : 0;
    return amount;
}

// What an event means for the progress. The functions get the two numbers of the task, and what the event tells.

template <class Payload, class Amount>
TaskKind::Listener Adds(engine::EventId<Payload> event, Amount amount) {
    // Nothing is registered until this listener is called with an `advance`. The handler keeps its
    // own copies of `advance` and `amount`, since it lives on after this call has returned.
    return [=](const TaskKind::Advance& advance) {
        return ZaveDedi::EventMgr().Add(event, [=](const Payload& what) {
            // The inner function refers to `what` and `amount` by reference, so `advance` must use
            // it before it returns and must not store it.
            advance([&](int p0, int p1, int64_t progress) { return progress + amount(p0, p1, what); });
        });
    };
}

TaskKind::Listener AddsSpent(int item) {
    // The item id is fixed when the kind is made, so p0 and p1 are ignored here; for these kinds
    // p0 is the target.
    return Adds(EventConfig::OnResCost,
                [item](int, int, const OnTaskItemsChanged& cost) { return AmountOf(cost, item); });
}

TaskKind::Listener AddsOne(engine::EventId<> event) {
    return [=](const TaskKind::Advance& advance) {
        // For events that carry no data: each one is worth exactly one step, whatever the task's
        // numbers are.
        return ZaveDedi::EventMgr().Add(event,
                                        [=] { advance([](int, int, int64_t progress) { return progress + 1; }); });
    };
}

template <class Payload, class Progress>
TaskKind::Listener Becomes(engine::EventId<Payload> event, Progress progress) {
    return [=](const TaskKind::Advance& advance) {
        return ZaveDedi::EventMgr().Add(event, [=](const Payload& what) {
            // The progress so far is ignored, and the result comes from the event alone or from
            // data read by `progress`. The stated return type turns yes-or-no answers into 1 or 0.
            advance([&](int p0, int p1, int64_t) -> int64_t { return progress(p0, p1, what); });
        });
    };
}

TaskKind::Listener BecomesNow(engine::AnyEventId event, Counter (*counter)(int p0, int p1)) {
    return [=](const TaskKind::Advance& advance) {
        // The counter is read when the event is handled, so the player's data must be changed
        // before the event is sent, or the progress lags one event behind.
        return ZaveDedi::EventMgr().Add(event,
                                        [=] { advance([=](int p0, int p1, int64_t) { return counter(p0, p1).Now; }); });
    };
}

// What the player has done before.

using Before = std::function<Counter(int p0, int p1)>;

Before Lifetime(Property<int> PlayerDB::*now, Property<int> IntradayData::*morning) {
    // Only the member pointers are stored; the values are read at each call. This matters because
    // the table of kinds is built once, while the counters go on changing.
    return [=](int, int) { return Counter{GetData<PlayerDB>().*now, GetData<IntradayData>().*morning}; };
}

// For a counter that is kept by kind: the sum of the kinds for which `counts(p1, kind)` holds.
Before Lifetime(Property<Counts> PlayerDB::*now, Property<Counts> IntradayData::*morning, bool (*counts)(int, int)) {
    // The first number, the target of these kinds, is ignored; the second selects which kinds are
    // added up.
    return [=](int, int wanted) {
        Counter sum;
        for (const auto& [kind, count] : (GetData<PlayerDB>().*now).Get()) {
            if (!counts(wanted, kind)) continue;
            sum.Now += count;
            // The morning value is added for the same kinds as the current one, so that the
            // difference covers only what the task asks for.
            sum.Morning += (GetData<IntradayData>().*morning)->Get(kind);
        }
        return sum;
    };
}

Before Spent(int item) {
    // Reads the same item from the lifetime costs and from the morning's costs, to match what
    // AddsSpent adds afterwards.
    return [=](int, int) {
        return Counter{GetData<PlayerDB>().CostItemsNum->Get(item), GetData<IntradayData>().CostItemsNum->Get(item)};
    };
}

Counter Gained(int item, int) {
    return {GetData<PlayerDB>().GetItmesNum->Get(item), GetData<IntradayData>().GetItemsNum->Get(item)};
}

Counter Technologies(int, int) {
    const TechnologyData& owned = GetData<TechnologyData>();
    // Normal and special technologies count alike: 4 and 3 make 7.
    return {int64_t(owned.UnLockNormalTechs->size() + owned.UnLockSpecialTechs->size()),
            GetData<IntradayData>().TalentCount};
}

Counter HighestLevel(int camp, int) {
    // With no hero of the camp the result is still 1, so a target of level 1 is met from the
    // start.
    int highest = 1;
    for (const auto& hero : GetData<HeroSystemData>().ShownHeros())
        if (hero->IsOfCamp(EFilterType(camp))) highest = std::max(highest, hero->Lv);
    return {highest};
}

Counter IsLayerReached(int level, int layer) {
    const LevelData& levels = GetData<LevelData>();
    // On a later level the layer no longer matters. For level 5 and layer 3, being on level 6 is
    // enough, and so is being on level 5 with MaxLayer 3.
    return {levels.CurrentLevel > level || (levels.CurrentLevel == level && levels.MaxLayer >= layer)};
}

// This and the next two describe a present state, not something that adds up over time, so they
// give no morning value. They serve both as Before and as the counter of BecomesNow, which keeps
// the start and the later updates consistent.
Counter SumOfLevels(int heroes, int) { return {HeroTool::GetCumulativeHeroLevel(heroes)}; }
Counter ActiveTrees(int, int skills) { return {DivineTreeManager::Ins().GetActivateTreeNum(skills)}; }
Counter FruitsOnTrees(int, int quality) { return {DivineTreeManager::Ins().GetAttachedFruitNumByQuality(quality)}; }

// From today on. Only a clock that was ahead leaves later days.
Counter PaidDays(int cents, int) {
    const int today = TimeManager::GetCurDay(), days = PaidDaysFrom(today, cents, 0);
    // Morning is the count without today, so the difference is 1 if today's payments are enough
    // and 0 if not. With today and one later day, Now is 2 and Morning is 1.
    return {days, days - IsEnough(GetData<PlayerDB>().DailyRechage->Get(today), cents)};
}

// Targets. If there is none below, it is the first number.

int Once(int, int) { return 1; }
// For kinds whose first number selects something, such as a camp, an item or an amount, and whose
// second is the goal.
int Second(int, int p1) { return p1; }

// All tasks of the period but this one, and those that are locked or too expensive.
int OtherTasksOf(int period, int) {
    const SubTaskType type = period == 1 ? SubTaskType::DailyTask : SubTaskType::WeeklyTask;
    const MainTaskData& data = GetData<MainTaskData>();
    const MainTaskData::Tasks& stored = period == 1 ? data.DailyTasks : data.WeeklyTasks;
    // Finished tasks count even if the player could no longer afford them, or the target would
    // drop after the gold was spent. The cost is only looked at for daily tasks; weekly ones just
    // have to be open.
    const auto isNeeded = [&](int id) {
        const bool isDone = stored.Get(id).IsCompleted == 1;
        // This looks into the table of kinds, so it must not run while GetTaskKind is still
        // building it. MakeKind only stores the function and never calls it.
        const TaskKind& kind = GetTaskKind(TaskTool::KindOf(GetRow<TaskCfg>(id)));
        return TaskTool::IsTaskOpen(type, id, isDone) && (isDone || period != 1 || kind.IsAffordable());
    };
    // The asking task is in the list too and is taken off again: six needed tasks give a target of
    // 5.
    return int(std::ranges::count_if(TaskTool::GetTaskIDsByType(type), isNeeded)) - 1;
}

// Whether the player has the gold and the chips for the next level of any hero.
bool CanRaiseHero() {
    // One hero is enough, and the search stops at the first that fits. A hero with an empty cost
    // list doesn't count, whatever the player owns.
    return std::ranges::any_of(GetData<HeroSystemData>().ShownHeros(), [](const auto& hero) {
        const std::vector<ItemsStruct> cost = HeroTool::GetUpgradeCost(*hero, hero->Lv);
        return !cost.empty() && SimDataManager::Ins().CanAfford(cost);
    });
}

// Texts for the titles.

std::string Dollars(int cents) { return engine::Format("{0:0.##}", cents / 100.0); }

// A camp other than 0, 1 and 2 gives an empty text, not an error.
std::string CampText(int camp) {
    if (camp == 0) return Text("Common_Arbitrary");
    if (camp == 1) return Text("Hero_type_01");
    return camp == 2 ? Text("Hero_type_02") : "";
}

std::string BoxText(int kind) {
    // The cases follow the kinds that IsBoxOf understands, including the combined one; an unknown
    // kind leaves its place in the title empty.
    switch (kind) {
        case 0:
            return Text("SHOP_BOX_Arbitrarily");
        case SuperBox:
            return Text("SHOP_BOX_SUPER");
        case HighBox:
            return Text("SHOP_BOX_HIGH");
        case NormalBox:
            return Text("SHOP_BOX_NORMAL");
        case SuperOrHighBox:
            return Text("SHOP_BOX_SUPER_HIGH");
        default:
            return {};
    }
}

std::string QualityText(int quality) {
    // Quality 0 has no key of its own to look up here and reads as "any".
    return quality == 0 ? Text("Common_Arbitrary") : Text(SimTools::GetQualityKey(quality));
}

std::string ItemName(int item) { return Text(GetRow<ItemsCfg>(item).NameKey); }
// An amount of 0 means any payment and gets its own wording. Otherwise cents become dollars
// without needless zeros: 499 gives $4.99 and 500 gives $5.
std::string PaymentText(int cents) { return cents == 0 ? TaskTool::TaskText("Task_10038_1") : "$" + Dollars(cents); }
std::string Number(int number) { return to_string(number); }

// Makes a title function out of two text functions, one for each number. The order of the results
// is that of p0 and p1, and the language texts refer to them by position.
template <std::string (*First)(int), std::string (*Second)(int)>
Texts Both(int p0, int p1) {
    return {First(p0), Second(p1)};
}

// The running level number is split into the chapter and the level within it. The unused second
// number is there to fit the signature of a title function.
Texts ChapterAndLevel(int level, int) {
    const SimTools::ChapterLevel place = SimTools::GetBoxChapterLevel(level);
    return {to_string(place.Chapter), to_string(place.Level)};
}

Texts ChapterLevelAndLayer(int level, int layer) {
    // The 0 is a filler, as ChapterAndLevel ignores its second number; the layer becomes the third
    // text.
    Texts texts = ChapterAndLevel(level, 0);
    texts.push_back(to_string(layer));
    return texts;
}

// An empty list makes TitleOf show the text as it is, without formatting.
Texts Nothing(int, int) { return {}; }

// Places for the "Go" buttons.

void OpenTab(EMainBtnTag tab) {
    // Does nothing if the main tag window doesn't exist at the moment.
    if (auto* bar = GetWindow<MainTagPresenter>()) bar->BottomTagChange(tab, true);
}

void OpenCombat() { OpenTab(EMainBtnTag::Combat); }
void OpenHeroes() { OpenTab(EMainBtnTag::Hero); }
void OpenTrees() { ShowWindow<DivineTreeDetailPresenter>(0); }
void OpenShop(EShopModule section) { MainTabs::Open("Shop", {int(section)}); }
void OpenDailyGoods() { OpenShop(EShopModule::DailyShop); }
void OpenDiamonds() {
    // The payment kinds name no Feature, so the shop's lock is checked here before the diamond
    // section is opened.
    if (SystemUnlockManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::Shop)) OpenShop(EShopModule::Diamond);
}

// Members that a case leaves out keep the defaults of TaskKind. Those it names must stay in the
// order in which TaskKind declares them, or the code doesn't compile.
TaskKind MakeKind(TaskType type) {
    using Unlock = PlayerSystemUnlock;
    switch (type) {
        case Level:
            // The event and the saved data express the same condition differently: for level 5, a
            // win on 5 gives 1, and so does a CurrentLevel of 6, because the current level is not
            // passed yet.
            return {.Event = Becomes(EventConfig::OnTaskLevelFinish,
                                     [](int level, int, const OnTaskLevelFinish& end) { return IsPassed(end, level); }),
                    .Before = [](int level, int) { return Counter{GetData<LevelData>().CurrentLevel > level}; },
                    .Target = Once,
                    .Title = ChapterAndLevel,
                    .Go = OpenCombat};
        case LevelLayer:
            return {.Event = Becomes(EventConfig::OnTaskLevelFinish,
                                     [](int level, int layer, const OnTaskLevelFinish& end) {
                                         return IsPassed(end, level) || (end.LevelID == level && end.Layer > layer);
                                     }),
                    .Before = IsLayerReached,
                    .Target = Once,
                    .Title = ChapterLevelAndLayer,
                    .Go = OpenCombat};
        case HeroUpgrade:
            return {.Event = Becomes(EventConfig::OnPartUpgrade,
                                     [](int camp, int, const OnHeroUpgrade& hero) {
                                         return SameOrAny(camp, hero.CampType) ? hero.Lv : 0;
                                     }),
                    .Before = HighestLevel,
                    .Target = Second,
                    .Title = Both<CampText, Number>,
                    .Go = OpenHeroes};
        case GetItems:
            // p0 is the item here and p1 the amount, which is why the target is Second and Gained
            // reads p0.
            return {.Event = Adds(EventConfig::OnTaskGetItem,
                                  [](int item, int, const OnTaskItemsChanged& gain) { return AmountOf(gain, item); }),
                    .Before = Gained,
                    .Target = Second,
                    .Title = Both<ItemName, Number>};
        case PowerUpgrade:
            return {.Event = AddsOne(EventConfig::OnPowerUpgrade),
                    .Before = Technologies,
                    .Feature = Unlock::Power,
                    .IsPossible = TechLadder::HasRedDot,
                    .Go = [] { CityEntries::Open("Power"); }};
        case Challenge:
            return {.Event = AddsOne(EventConfig::OnTaskChallenge),
                    .Before = Lifetime(&PlayerDB::CompleteTimes, &IntradayData::CompleteTimes),
                    .Go = OpenCombat};
        case BuyShopGoods:
            return {.Event = AddsOne(EventConfig::OnBuyShopGoods),
                    .Before = Lifetime(&PlayerDB::BuyShopGoogdsTimes, &IntradayData::BuyShopGoodsTimes),
                    .Feature = Unlock::Shop,
                    .Go = OpenDailyGoods};
        case OpenTreasureBox:
            // The box kind is p1 and the goal p0. One event can stand for several boxes: opening
            // ten at once adds 10, and boxes of another kind add 0.
            return {.Event = Adds(EventConfig::OnOpenTreasureBox,
                                  [](int, int kind, const OnOpenTreasureBox& boxes) {
                                      return IsBoxOf(kind, boxes.BoxType) ? boxes.OpenTimes : 0;
                                  }),
                    .Before = Lifetime(&PlayerDB::OpenTreasureBoxTimes, &IntradayData::OpenTreasureBoxTimes, IsBoxOf),
                    .Title = Both<Number, BoxText>,
                    .Feature = Unlock::Shop,
                    .Go = [] { OpenShop(EShopModule::Box); }};
        case GoldCost:
            return {.Event = AddsSpent(ItemId::Gold),
                    .Before = Spent(ItemId::Gold),
                    .Feature = Unlock::Shop,
                    .Go = OpenDailyGoods};
        case DiamondCost:
            return {.Event = AddsSpent(ItemId::Diamond),
                    .Before = Spent(ItemId::Diamond),
                    .Feature = Unlock::Shop,
                    .Go = [] { MainTabs::Open("Shop", {}); }};
        case KillMonster:
            // Kills arrive in batches, so the event's number is added instead of one for each
            // event.
            return {.Event = Adds(EventConfig::OnKillMonster,
                                  [](int, int, const OnKillMonster& kills) { return kills.Num; }),
                    .Before = Lifetime(&PlayerDB::KillMonsterNum, &IntradayData::KillMonsterNum),
                    .Go = OpenCombat};
        case Login:
            return {.Event = AddsOne(EventConfig::OnLogin),
                    .Before = Lifetime(&PlayerDB::LoginDays, &IntradayData::LoginDays),
                    .AtCreation = 1};   // today is a login
        case ConsumeTicket:
            return {.Event = AddsSpent(ItemId::Ticket), .Before = Spent(ItemId::Ticket), .Go = OpenCombat};
        case WatchAdvertisement:
            return {.Event = AddsOne(EventConfig::OnWatchAdvertisement),
                    .Before = Lifetime(&PlayerDB::WatchAdvertisementTimes, &IntradayData::WatchAdvertisementTimes),
                    .Go = OpenDailyGoods};
        case HeroUpgradeTimes:
            // Adds the Times of the event, not the hero's level, and only for heroes of camp p1,
            // or of any camp if p1 is 0.
            return {.Event = Adds(EventConfig::OnPartUpgrade,
                                  [](int, int camp, const OnHeroUpgrade& hero) {
                                      return SameOrAny(camp, hero.CampType) ? hero.Times : 0;
                                  }),
                    .Before = Lifetime(&PlayerDB::HeroUpgradeTimes, &IntradayData::HeroUpgradeTimes, SameOrAny),
                    .Title = Both<Number, CampText>,
                    .IsPossible = HeroTool::CheckHeroBtnState,
                    .IsAffordable = CanRaiseHero,
                    .Go = OpenHeroes};
        case DailyChallenge:
            return {.Event = AddsOne(EventConfig::OnDailyChallenge),
                    .Before = Lifetime(&PlayerDB::DailyChallengeTimes, &IntradayData::DailyChallengeTimes),
                    .Feature = Unlock::FightDay,
                    .Go = [] { ShowWindow<ChallengeTagPresenter>(ChallengeView::FightDay); }};
        case PastWars:
            return {
                .Event = Becomes(EventConfig::OnPastWarsWin,
                                 [](int war, int stage, const OnPastWarsWin& win) {
                                     return win.Chpater == war && win.Level == stage;
                                 }),
                .Before = [](int war, int stage) { return Counter{GetData<PastWarsData>().GetWarIndex(war) >= stage}; },
                .Target = Once,
                .Title = Both<Number, Number>,
                .Feature = Unlock::FightPastChallenge,
                .Go = [] { ShowWindow<ChallengeTagPresenter>(ChallengeView::PastWars); }};
        case Recharge:
            // Progress and target stay in cents, and only the texts are in dollars: a task for
            // 1000 cents shows 10. The title gets the bare number, without a dollar sign.
            return {.Event = Adds(EventConfig::OnRecharge,
                                  [](int, int, const OnRecharge& payment) { return payment.Amount; }),
                    .Before = Lifetime(&PlayerDB::RechageAmount, &IntradayData::Recharge),
                    .Title = [](int cents, int) { return Texts{Dollars(cents)}; },
                    .ProgressText = Dollars,
                    .Go = OpenDiamonds};
        case AllPeriodTask:
            // Has no Event, so no game event moves it through this table. Its target is worked out
            // from the other tasks at each call, not read from its own row.
            return {.Before = [](int period, int) { return Counter{period == 1}; },   // the daily login task is done
                    .Target = OtherTasksOf,
                    .Title = Nothing};
        case CumulativeRechargeDays:
            // The days are counted anew at each payment instead of adding one, so several payments
            // on a day count once. For a need of 500, payments of 300, 300 and 300 on the first
            // day give 0, 1 and 1. The event has to come before the payment is stored, or its
            // amount is counted twice.
            return {.Event = Becomes(EventConfig::OnRecharge,
                                     [](int cents, int, const OnRecharge& payment) {
                                         return GetCumulativeRechargeDays(cents, payment.Amount);
                                     }),
                    .Before = PaidDays,
                    .Target = Second,
                    .Title = Both<PaymentText, Number>,
                    .Go = OpenDiamonds};
        case Patrol:
            return {.Event = AddsOne(EventConfig::OnPatrol),
                    .Before = Lifetime(&PlayerDB::PatrolTimes, &IntradayData::PatrolTimes),
                    .Go = [] { CityEntries::Open("AFK"); }};
        case CumulativeHeroLevel:
            // p0 is the number of heroes and p1 the sum of levels to reach. The sum is read again
            // after each upgrade, as the upgraded hero alone doesn't tell how it changed.
            return {.Event = BecomesNow(EventConfig::OnPartUpgrade, SumOfLevels),
                    .Before = SumOfLevels,
                    .Target = Second,
                    .Title = Both<Number, Number>,
                    .Go = OpenHeroes};
        case ActivateTree:
            // The goal is the number of trees, p0, and p1 the skills that each needs. Reading the
            // state again lets the result follow any change of the fruits, not just additions.
            return {.Event = BecomesNow(EventConfig::OnFruitChange, ActiveTrees),
                    .Before = ActiveTrees,
                    .Title = Both<Number, Number>,
                    .Feature = Unlock::DivineTree,
                    .Go = OpenTrees};
        case FruitAttach:
            return {.Event = BecomesNow(EventConfig::OnFruitChange, FruitsOnTrees),
                    .Before = FruitsOnTrees,
                    .Title = Both<Number, QualityText>,
                    .Feature = Unlock::DivineTree,
                    .Go = OpenTrees};
        case FruitCompose:
            return {.Event = Adds(EventConfig::OnFruitCompose,
                                  [](int, int quality, const OnFruitCompose& fruits) {
                                      return ComposedFrom<DivineTreeFruitCfg>(fruits.Result, quality);
                                  }),
                    .Before = Lifetime(&PlayerDB::FruitComposeTimes, &IntradayData::FruitComposeTimes, SameOrAny),
                    .Title = Both<Number, QualityText>,
                    .Feature = Unlock::DivineTree,
                    .Go = OpenTrees};
        case HeroCompose:
            return {.Event = Adds(EventConfig::OnHeroCompose,
                                  [](int, int quality, const OnHeroCompose& heroes) {
                                      return ComposedFrom<HeroCfg>(heroes.Result, quality);
                                  }),
                    .Before = Lifetime(&PlayerDB::HeroComposeTimes, &IntradayData::HeroComposeTimes, SameOrAny),
                    .Title = Both<Number, QualityText>,
                    .Go = OpenHeroes};
        case HeroCombine:
            // Names no Go of its own and no title, so both come from the defaults of TaskKind.
            return {.Event = AddsOne(EventConfig::OnHeroCombine),
                    .Before = Lifetime(&PlayerDB::HeroCombineTimes, &IntradayData::HeroCombineTimes)};
    }
    // Reached for numbers outside the enum. Such a task listens to nothing, has a target of 1 and
    // shows its text without parameters.
    return {.Target = Once, .Title = Nothing};
}

}   // namespace

const TaskKind& GetTaskKind(TaskType type) {
    // Built at the first call and only then, as a local static. The map never changes afterwards,
    // so the references handed out stay valid.
    static const auto kinds = [] {
        std::map<TaskType, TaskKind> all;
        for (const TaskType each : engine::ValuesOf<TaskType>()) all.emplace(each, MakeKind(each));
        return all;
    }();
    // No task type has the value -1, so MakeKind falls through to its last line and returns the
    // neutral kind.
    static const TaskKind unknown = MakeKind(TaskType(-1));
    const auto found = kinds.find(type);
    // A type number that the table of tasks has but the enum lacks gets the neutral kind, so
    // callers needn't check the result.
    return found == kinds.end() ? unknown : found->second;
}

}   // namespace game
