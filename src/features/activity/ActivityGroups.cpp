/*
 * Gathers activities into groups, gives each group a button in the city and reacts to clicks on
 * it. SetActivityShow fills _activityShow one activity at a time; the lookups by group or position
 * read that map, so it must be filled before RegisterCityEntries runs. A group's button state and
 * remaining time are worked out from its activities at each request. A click leads straight to an
 * activity's window or to a hub, which learns its group from ClickGroupId.
 */
#include "engine/core/Log.h"
#include "engine/text/Parse.h"
#include "features/activity/ActivityFeatures.h"
#include "features/activity/ActivityHubWindows.h"
#include "features/activity/OperationActivityManager.h"
#include "framework/define/CommonConfig.h"
#include "framework/ui/UIManager.h"
#include "tables/ActiveCenterCfg.h"
#include "ui_common/city/CityEntries.h"

#include <algorithm>

namespace game {

using engine::Log;
using engine::LogLevel;

namespace {

// The elements of ActiveCenterCfg::GroupPara.
enum class Para { GroupId, Sort, Icon, OpenTitle, HubUI, SumTitle, Rule };

// A row may have fewer elements than the enum has names. A missing one reads as empty text, just
// like one left blank.
std::string TextOf(const ActiveCenterCfg& cfg, Para para) {
    return size_t(para) < cfg.GroupPara.size() ? std::string(cfg.GroupPara[size_t(para)]) : std::string();
}

// Missing, blank and malformed text all give 0, but only malformed text is logged. For GroupId, 0
// means that the activity stands alone.
int NumberOf(const ActiveCenterCfg& cfg, Para para) {
    const std::string text = TextOf(cfg, para);
    const std::optional<int> number = engine::ParseInt(text);
    if (!number && !text.empty())
        Log(LogLevel::Error, "activity ", cfg.ID, ": expected a number in GroupPara, found \"", text, "\"");
    return number.value_or(0);
}

// An activity without a group is stored under its own ID. Such IDs share the keys of _activityShow
// with the group IDs, so the two must not coincide.
ActivityShow SingleShow(const ActiveCenterCfg& cfg) {
    return {.GroupId = cfg.ID,
            .GroupRule = std::string(cfg.ActiveRule),
            .GroupShow = std::string(cfg.ActiveIcon),
            .GroupSumTitle = std::string(cfg.ActiveName),
            .GroupOpenTitle = std::string(cfg.ActiveName)};
}

ActivityShow GroupShow(const ActiveCenterCfg& cfg, int groupId) {
    // Icon is the third element, so a row with two or fewer is reported. The group is still made,
    // with empty texts for what is missing.
    if (cfg.GroupPara.size() <= size_t(Para::Icon))
        Log(LogLevel::Error, "检查activecener id", cfg.ID, " GroupPara字段");
    return {.IsGroup = true,
            .GroupId = groupId,
            .GroupUI = TextOf(cfg, Para::HubUI),
            .GroupRule = TextOf(cfg, Para::Rule),
            .GroupShow = TextOf(cfg, Para::Icon),
            .GroupSumTitle = TextOf(cfg, Para::SumTitle),
            .GroupOpenTitle = TextOf(cfg, Para::OpenTitle)};
}

bool Holds(const ActivityShow& show, EActivityType type) { return std::ranges::count(show.ActivityTypes, type) > 0; }

}   // namespace

int OperationActivityManager::GroupIdOf(const ActiveCenterCfg& cfg) { return NumberOf(cfg, Para::GroupId); }

int OperationActivityManager::SortOf(const ActiveCenterCfg& cfg) { return NumberOf(cfg, Para::Sort); }

// A city entry is registered, refreshed and removed by this name, so all three have to get it from
// here.
std::string OperationActivityManager::GetSystemName(int groupId) {
    return fmt::format("{}_{}", CommonConfig::ActiveBtn, groupId);
}

// The first activity of a group decides how its button looks.
void OperationActivityManager::SetActivityShow(EActivityType type, const ActiveCenterCfg& curCfg) {
    const int groupId = GroupIdOf(curCfg);
    ActivityShow show = groupId != 0 ? GroupShow(curCfg, groupId) : SingleShow(curCfg);
    show.IsShowCount = curCfg.CountDown == 1;
    show.Position = ActivePosition(curCfg.Position);
    // Add has to leave an existing entry alone, because that entry holds the types gathered so far
    // and the new show has none. The type is therefore added through the map and not to the local
    // show.
    _activityShow.Add(show.GroupId, show);
    _activityShow[show.GroupId].ActivityTypes.push_back(type);
}

void OperationActivityManager::RegisterCityEntries() {
    using enum ActivePosition;
    for (const ActivePosition position : {Left, Right, RightTop, Up})
        for (const ActivityShow& show : GetActivityGroupWithPos(position)) {
            // The shows are temporary copies, while the callbacks stay registered after the loop.
            // They capture just the ID and look the group up again when called.
            const int id = show.GroupId;
            // The cast of the position relies on ECityListType using the same values as
            // ActivePosition.
            CityEntries::Register({.Id = GetSystemName(id),
                                   .List = ECityListType(position),
                                   .Open = [this, id](engine::Args) { OnClickActivityGroup(id); },
                                   .HasRedDot = [this, id] { return GetGroupBtnState(id) == BtnState::ShowRedPonit; },
                                   .RemainSeconds = [this, id] { return GetRemainTimeWithGroupId(id); },
                                   .ShowsTime = show.IsShowCount,
                                   .Icon = show.GroupShow,
                                   .TitleKey = position == Up ? show.GroupOpenTitle : ""});
        }
}

void OperationActivityManager::RemoveCityEntries() {
    // The names come from the keys of _activityShow, so this must run before the map is emptied,
    // or the entries would stay in the city.
    for (const int groupId : _activityShow.Keys()) CityEntries::Remove(GetSystemName(groupId));
}

std::vector<ActivityShow> OperationActivityManager::GetActivityGroupWithPos(ActivePosition pos) const {
    std::vector<ActivityShow> shows = _activityShow.Values();
    std::erase_if(shows, [pos](const ActivityShow& show) { return show.Position != pos; });
    // Several groups at Up are only reported; all of them are still returned.
    if (pos == ActivePosition::Up && shows.size() > 1)
        Log(LogLevel::Error, "右上角位置配了多个活动,赶紧检查activecenter Position字段");
    return shows;
}

int OperationActivityManager::GetGroupIdWithType(EActivityType type) const {
    for (const auto& [groupId, show] : _activityShow)
        if (Holds(show, type)) return groupId;
    return 0;
}

// A group lasts as long as its longest activity: with 0, 300 and 120 seconds left the result is
// 300. An unknown group gives 0, and no result for a known one is below -1.
int OperationActivityManager::GetRemainTimeWithGroupId(int groupId) const {
    const ActivityShow* show = GetActivityWithGroupId(groupId);
    if (!show) return 0;
    int longest = -1;
    for (const EActivityType type : show->ActivityTypes) longest = std::max(longest, GetRemainTimeWithType(type));
    return longest;
}

BtnState OperationActivityManager::GetBtnStateWithType(EActivityType type) const {
    const ActivityFeature* feature = FindActivityFeature(type);
    // A type without a feature counts as having no red dot, not as locked.
    return feature ? feature->GetBtnState() : BtnState::HideRedPoint;
}

BtnState OperationActivityManager::GetGroupBtnState(int groupId) const {
    const ActivityShow* show = GetActivityWithGroupId(groupId);
    if (!show) return BtnState::Lock;
    // One red dot is enough for the whole group. A locked activity doesn't lock the group; Lock is
    // returned just for an unknown one.
    for (const EActivityType type : show->ActivityTypes)
        if (GetBtnStateWithType(type) == BtnState::ShowRedPonit) return BtnState::ShowRedPonit;
    return BtnState::HideRedPoint;
}

void OperationActivityManager::RefreshReddotWithType(EActivityType type) {
    if (!IsActivityOpen(type)) return;
    CityEntries::Refresh(GetSystemName(GetGroupIdWithType(type)));
    // Either kind of hub may be showing the group, so both are tried. A hub without a tag of this
    // type ignores the call.
    if (auto* hub = GetWindow<ActiveTagPresenter>()) hub->RefreshReddotWithType(type);
    if (auto* hub = GetWindow<ActiveSumPresenter>()) hub->RefreshReddotWithType(type);
}

void OperationActivityManager::OnClickActivityGroup(int groupId) {
    ClickGroupId = 0;
    const ActivityShow* show = GetActivityWithGroupId(groupId);
    if (!show) return;
    // The list has a first element, since SetActivityShow adds a type right after it makes the
    // entry.
    if (!show->IsGroup) return EnterActivityWithType(show->ActivityTypes.front());
    // Must be set before a hub is shown, because the hub chooses its package and its tags by this
    // ID. For a single activity it stays 0.
    ClickGroupId = groupId;
    if (show->GroupUI.find("ActiveTag") != std::string::npos)
        ShowWindow<ActiveTagPresenter>();
    else if (show->GroupUI.find("ActiveSum") != std::string::npos)
        ShowWindow<ActiveSumPresenter>();
}

// Keeps at most one of the feature windows open: showing one hides all the others in the table.
// This is how a tab bar switches between activities.
void OperationActivityManager::EnterActivityWithType(EActivityType type) {
    if (!IsActivityOpen(type)) return;
    for (const ActivityFeature& feature : ActivityFeatures()) {
        if (feature.Type == type)
            ZaveDedi::UIMgr().ShowWindowWithType(feature.Presenter);
        else
            ZaveDedi::UIMgr().HideWindow(feature.Presenter);
    }
}

// Hides just the windows whose type belongs to the group; those of other groups stay as they are.
void OperationActivityManager::CloseAllWindowWithGroupId(int groupId) {
    const ActivityShow* show = GetActivityWithGroupId(groupId);
    if (!show) return;
    for (const ActivityFeature& feature : ActivityFeatures())
        if (Holds(*show, feature.Type)) ZaveDedi::UIMgr().HideWindow(feature.Presenter);
}

}   // namespace game
