#pragma once

#include "data/blocks/OperationActivityData.h"
#include "engine/core/Clock.h"
#include "engine/core/collection/OrderedMap.h"
#include "engine/core/task/Life.h"
#include "framework/define/SystemDefine.h"
#include "framework/manager/BaseManager.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

struct ActiveCenterCfg;

// What the windows show of a running activity. Title, Des and RuleDes are text keys.
struct ActivityInfo {
    std::string Icon = {}, Title = {}, Des = {};
    std::string ActiveUI = {};   // its UI package, without the ending "Win"
    int RoundID = 0;             // selects its prizes, levels or gifts
    std::string RuleDes = {};
};

// A button in the city: one activity, or a group of them behind a hub window.
struct ActivityShow {
    bool IsGroup = false;
    int GroupId = 0;   // of a single activity: the id of its row
    std::string GroupUI = {}, GroupRule = {};
    std::string GroupShow = {};   // the icon
    std::string GroupSumTitle = {}, GroupOpenTitle = {};
    bool IsShowCount = false;
    ActivePosition Position = ActivePosition::None;
    std::vector<EActivityType> ActivityTypes = {};
};

// Runs the timed activities of ActiveCenter.csv, at most one of each type. They open and close only when the player
// enters the city. One that ends while the player is in the city stays open, with no time left, until he enters it
// again. What he had in an activity that closes is put aside, and comes back if a wrong clock has closed it early.
class OperationActivityManager final : public BaseManager<OperationActivityManager>, public IOperationActivityLife {
public:
    OperationActivityManager();
    ~OperationActivityManager() override;

    void EnterScene(BaseScene* scene) override;
    void ExitScene(BaseScene* scene) override;
    void OnFrame() override;

    // The schedule.

    void UpdateAllOperationActivites();
    // Returns the end of a row that is open for the player now, otherwise nothing.
    static std::optional<int64_t> CalActivityLoop(const ActiveCenterCfg& cfg);
    void OnActivityOpen(EActivityType type, int activeCfgId) override;
    void OnActivityClose(EActivityType type, int activeCfgId) override;

    // These return false, 0 or an empty record for a type that is not open.
    bool IsActivityOpen(EActivityType type) const;
    int64_t GetActivityEndTime(EActivityType type) const;
    ActivityInfo GetActivityInfo(EActivityType type) const;
    int GetRemainTimeWithType(EActivityType type) const;   // seconds; negative after the end
    int GetSortWithType(EActivityType type) const;

    // Groups and their buttons in the city. In ActivityGroups.cpp.

    static int GroupIdOf(const ActiveCenterCfg& cfg);   // 0: the row is in no group
    static int SortOf(const ActiveCenterCfg& cfg);      // its place in the hub
    static std::string GetSystemName(int groupId);      // the id of the city entry

    std::vector<ActivityShow> GetActivityGroupWithPos(ActivePosition pos) const;
    const ActivityShow* GetActivityWithGroupId(int groupId) const { return _activityShow.Find(groupId); }
    int GetGroupIdWithType(EActivityType type) const;
    int GetRemainTimeWithGroupId(int groupId) const;   // of the activity that runs longest

    BtnState GetBtnStateWithType(EActivityType type) const;
    BtnState GetGroupBtnState(int groupId) const;
    void RefreshReddotWithType(EActivityType type);   // in the city and in the hubs

    void OnClickActivityGroup(int groupId);
    void EnterActivityWithType(EActivityType type);   // closes the windows of the other activities
    void CloseAllWindowWithGroupId(int groupId);

    int ClickGroupId = 0;   // the group whose hub was opened last

    // Nothing in the game calls this yet.
    static int64_t GetStartTimeByID(int id);   // 0 if the row is missing or has no start

private:
    using OpenRows = engine::OrderedMap<EActivityType, const ActiveCenterCfg*>;

    OpenRows FindOpenRows();   // by today's tables and clock
    void CloseFinishedActivities(const OpenRows& openRows);
    void OpenDueActivities(const OpenRows& openRows);
    void ResetActivityItem(int activityId);
    void OnTick();
    const ActiveCenterCfg* FindOpenRow(EActivityType type) const;

    void SetActivityShow(EActivityType type, const ActiveCenterCfg& curCfg);
    void RegisterCityEntries();
    void RemoveCityEntries();

    engine::OrderedMap<int, ActivityShow> _activityShow;   // by group id
    engine::OrderedMap<EActivityType, int64_t> _endTimes;
    std::vector<EActivityType> _running;   // those that had not ended at the last OnTick
    engine::Ticker _second{1, engine::Ticker::Time::Unscaled};
    engine::Life _cityLife;
};

}   // namespace game
