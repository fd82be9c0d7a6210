// The titles, numbers and rewards that the windows show of a task.

#include "data/DataManager.h"
#include "data/blocks/MainTaskData.h"
#include "features/shop/MonthCardTool.h"
#include "features/task/TaskTool.h"
#include "framework/language/LanguageManager.h"
#include "framework/language/Text.h"
#include "framework/table/Rows.h"
#include "tables/ItemsCfg.h"
#include "tables/TaskCfg.h"
#include "tables/TaskDailyWeeklyCfg.h"
#include "tables/TaskSevenDayCfg.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/SimTools.h"

namespace game::TaskTool {

namespace {

using enum TaskType;
using std::to_string;

std::string Dollars(int cents) { return engine::Format("{0:0.##}", cents / 100.0); }

std::string CampText(int camp) {
    if (camp == 0) return Text("Common_Arbitrary");
    if (camp == 1) return Text("Hero_type_01");
    return camp == 2 ? Text("Hero_type_02") : "";
}

std::string BoxText(int kind) {
    switch (kind) {
        case 0:
            return Text("SHOP_BOX_Arbitrarily");
        case 107:
            return Text("SHOP_BOX_SUPER");
        case 108:
            return Text("SHOP_BOX_HIGH");
        case 109:
            return Text("SHOP_BOX_NORMAL");
        case SuperOrHighBox:
            return Text("SHOP_BOX_SUPER_HIGH");
        default:
            return {};
    }
}

std::string QualityText(int quality) {
    return quality == 0 ? Text("Common_Arbitrary") : Text(SimTools::GetQualityKey(quality));
}

std::string TitleOf(const TaskCfg& task) {
    const std::string text = TaskText(task.TipsLanguage);
    const std::vector<std::string> params = GetTitleParams(task);
    const std::vector<engine::FormatArg> arguments(params.begin(), params.end());
    return params.empty() ? text : engine::Format(text, std::span(arguments));
}

std::string WithProgress(const TaskItem& item) {
    const auto [done, target] = item.Progress;
    std::string numbers = GetProgress(item.TaskId, done) + "/" + GetProgress(item.TaskId, target);
    if (done < target) numbers = "[color=#FE1612]" + numbers + "[/color]";
    return "[color=#264C7B]" + item.Title + "(" + numbers + ")";
}

// The permanent diamond card improves the reward for finishing all tasks.
RewardShow PeriodicReward(const TaskDailyWeeklyCfg& row) {
    const bool hasPermanentCard = MonthCardTool::GetDeadline(MonthCardType::Diamond) == MonthCardTool::ForeverDeadline;
    if (hasPermanentCard && KindOf(GetRow<TaskCfg>(row.TaskID)) == AllPeriodTask)
        return RewardTools::GetRewardShowById(DataManager::GlobalInt("AllDailyTaskReward"), 1);
    return RewardTools::GetRewardShowById(row.TaskItem[0], row.TaskItem[1]);
}

}   // namespace

std::string TaskText(std::string_view key) { return LanguageManager::Ins().GetTaskString(key); }

TaskState GetTaskState(const NewTaskStruct& task) {
    if (task.IsReceive == 1) return TaskState::Receive;
    return task.IsCompleted == 1 ? TaskState::Completed : TaskState::Skip;
}

std::string GetProgress(int taskID, int progress) {
    return KindOf(GetRow<TaskCfg>(taskID)) == Recharge ? Dollars(progress) : to_string(progress);
}

std::vector<std::string> GetTitleParams(const TaskCfg& task) {
    const int p0 = Param(task, 0), p1 = Param(task, 1);
    switch (KindOf(task)) {
        case Level:
        case LevelLayer: {
            const SimTools::ChapterLevel place = SimTools::GetBoxChapterLevel(p0);
            std::vector params = {to_string(place.Chapter), to_string(place.Level)};
            if (KindOf(task) == LevelLayer) params.push_back(to_string(p1));
            return params;
        }
        case HeroUpgrade:
            return {CampText(p0), to_string(p1)};
        case GetItems:
            return {Text(GetRow<ItemsCfg>(p0).NameKey), to_string(p1)};
        case PowerUpgrade:
        case Challenge:
        case BuyShopGoods:
        case GoldCost:
        case DiamondCost:
        case KillMonster:
        case Login:
        case ConsumeTicket:
        case WatchAdvertisement:
        case DailyChallenge:
        case Patrol:
        case HeroCombine:
            return {to_string(p0)};
        case OpenTreasureBox:
            return {to_string(p0), BoxText(p1)};
        case HeroUpgradeTimes:
            return {to_string(p0), CampText(p1)};
        case PastWars:
        case CumulativeHeroLevel:
        case ActivateTree:
            return {to_string(p0), to_string(p1)};
        case Recharge:
            return {Dollars(p0)};
        case CumulativeRechargeDays:
            return {p0 == 0 ? TaskText("Task_10038_1") : "$" + Dollars(p0), to_string(p1)};
        case FruitAttach:
        case FruitCompose:
        case HeroCompose:
            return {to_string(p0), QualityText(p1)};
        case AllPeriodTask:
            break;
    }
    return {};
}

std::vector<RewardShow> GetTaskReward(SubTaskType type, int taskID) {
    if (type == SubTaskType::DailyTask || type == SubTaskType::WeeklyTask) {
        if (const TaskDailyWeeklyCfg* row = GetPeriodicCfg(type, taskID)) return {PeriodicReward(*row)};
    } else if (type == SubTaskType::SevenDayTask) {
        if (const TaskSevenDayCfg* row = GetSevenTaskCfg(taskID))
            return RewardTools::GetRewardsByBagIDNew(row->TaskDrop);
    }
    return {};
}

TaskItem GetTaskItemByData(const NewTaskStruct& task, SubTaskType type, bool isShowTextProgress) {
    const TaskCfg& row = GetRow<TaskCfg>(task.TaskID);
    TaskItem item{.TaskId = task.TaskID,
                  .IsUnlock = IsTaskOpen(type, task.TaskID, task.IsCompleted == 1),
                  .Title = TitleOf(row),
                  .Progress = {task.Progress, task.IsCompleted == 1 ? task.Progress : GetTaskMaxProgress(row)},
                  .State = GetTaskState(task)};
    for (const RewardShow& reward : GetTaskReward(type, task.TaskID))
        item.RewardList.push_back({reward.Id, reward.Number, reward.Quality, reward.Icon});
    if (isShowTextProgress) item.Title = WithProgress(item);
    return item;
}

}   // namespace game::TaskTool
