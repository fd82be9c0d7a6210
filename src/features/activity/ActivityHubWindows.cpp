/*
 * Fills and drives the two kinds of hub for a group of activities: a page of buttons and a tab
 * bar. On opening, a presenter copies ClickGroupId, makes a tag for each activity, sorts the tags
 * and hands them to its view. Clicks return from the view to the presenter, which asks
 * OperationActivityManager to open the activity's own window. When a red dot may have changed, the
 * manager calls the presenter, which makes that one tag anew and fills the view again.
 */
#include "features/activity/ActivityHubWindows.h"

#include "engine/core/collection/StableSort.h"
#include "engine/core/task/Wait.h"
#include "engine/math/Random.h"
#include "engine/ui/UiTweens.h"
#include "engine/ui/control/Graph.h"
#include "features/activity/ActivityParts.h"
#include "features/activity/OperationActivityManager.h"
#include "features/shop/offers/OfferTools.h"
#include "framework/ui/WindowKit.h"
#include "tables/ActiveCenterCfg.h"
#include "ui_common/dialogs/CommonRulesWindow.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/tools/UiEffects.h"

#include <cmath>
#include <numbers>

namespace game {

namespace {

OperationActivityManager& Activities() { return OperationActivityManager::Ins(); }

// The clicked group's package, or `plain` if there is no such group.
std::string HubPackage(std::string_view plain) {
    const ActivityShow* group = Activities().GetActivityWithGroupId(Activities().ClickGroupId);
    // A group with an empty GroupUI gets the plain package too. Otherwise the ending is added, so
    // "ActiveTag_Group" becomes "ActiveTag_GroupWin".
    return group && !group->GroupUI.empty() ? group->GroupUI + "Win" : std::string(plain);
}

ActiveTagStruct MakeTag(EActivityType type, std::string_view title, std::string_view icon, int sort) {
    return {.Type = type,
            .State = Activities().GetBtnStateWithType(type),
            .Title = std::string(title),
            .Icon = std::string(icon),
            .Sort = sort,
            .IsEnd = Activities().GetRemainTimeWithType(type) < 1};
}

// If two tags have the same type, the first decides the position and the second the content.
ActiveTags InOrder(std::vector<ActiveTagStruct> tags) {
    // The sort is stable, so tags with equal Sort keep the order in which they were collected. For
    // example, type A with Sort 1, B with 2 and A again with 3 give A, B, where A has the content
    // of its second tag.
    engine::StableSortBy(tags, [](const ActiveTagStruct& tag) { return tag.Sort; });
    ActiveTags byType;
    for (const ActiveTagStruct& tag : tags) byType.Set(tag.Type, tag);
    return byType;
}

// Returns false if the hub has no such tag.
bool UpdateTag(ActiveTags& tags, EActivityType type) {
    ActiveTagStruct* tag = tags.Find(type);
    // Title and Icon are passed as views into the very tag that is replaced. This works because
    // MakeTag copies them into a new tag before the assignment happens.
    if (tag) *tag = MakeTag(type, tag->Title, tag->Icon, tag->Sort);
    return tag != nullptr;
}

void FillButton(engine::UiComponent& button, const ActiveTagStruct& tag) {
    // The comparison serves as the page index: 1 with a red dot, 0 for any other state, a locked
    // one included.
    button.GetController("state").SetIndex(tag.State == BtnState::ShowRedPonit);
    button.SetIcon(PathDF::City + tag.Icon);
    ActivityParts::SetTitleVar(button, "title", tag.Title);
}

}   // namespace

void ActiveSumPresenter::OnOpened() {
    // Kept as a copy, because ClickGroupId changes with the next click on a city button, while
    // this page must stay with its group.
    _groupId = Activities().ClickGroupId;
    if (!Activities().GetActivityWithGroupId(_groupId)) return Close();
    std::vector<ActiveTagStruct> tags;
    // Reads the config table and not the group's ActivityTypes, so an activity gets its button
    // even if SetActivityShow was never called for it.
    for (const ActiveCenterCfg& cfg : AllRows<ActiveCenterCfg>())
        if (OperationActivityManager::GroupIdOf(cfg) == _groupId)
            tags.push_back(MakeTag(EActivityType(cfg.ActiveType), cfg.ActiveName, cfg.ActiveIcon,
                                   OperationActivityManager::SortOf(cfg)));
    if (tags.empty()) return Close();
    _allData = InOrder(std::move(tags));
    RefreshView();
}

void ActiveSumPresenter::OnUpdate(float) {
    // Only the clock is renewed here. Whether a button counts as ended was settled when its tag
    // was made.
    ActivityParts::ShowTimeLeft(*View().Content(), Activities().GetRemainTimeWithGroupId(_groupId));
}

void ActiveSumPresenter::OnClickItem(EActivityType type) {
    // The type comes from a button that was filled from _allData, so its tag exists.
    if (_allData.Get(type).IsEnd) return SimTools::ShowStringTipHud("Common_End");
    Activities().EnterActivityWithType(type);
}

void ActiveSumPresenter::OnClickRule() {
    if (const ActivityShow* group = Activities().GetActivityWithGroupId(_groupId))
        ShowWindow<CommonRulesPresenter>(Text(group->GroupSumTitle), Text(group->GroupRule));
}

void ActiveSumPresenter::RefreshReddotWithType(EActivityType type) {
    if (UpdateTag(_allData, type)) RefreshView();
}

void ActiveSumPresenter::RefreshView() {
    if (const ActivityShow* group = Activities().GetActivityWithGroupId(_groupId))
        View().SetView(_allData.Values(), group->GroupSumTitle);
}

// The package depends on ClickGroupId, so the group has to be chosen before the window is
// configured.
void ActiveSumView::SetUIConfig() { SetConfig(HubPackage("ActiveSum_PirateWin"), UILayer::ActiveSum, CacheTime::Once); }

void ActiveSumView::OnCreated() {
    CloseOnClick("button_return");
    OnClick("btn_notice", &ActiveSumPresenter::OnClickRule);
    ActivityParts::ShowEffects(*Content(), PackageName());
    // The holder is optional in a package. FlyPast loops without end, so it is spawned on _life
    // and not awaited.
    if (Content()->Child("graph_anim_fly")) Spawn(_life, FlyPast());
}

void ActiveSumView::SetView(const std::vector<ActiveTagStruct>& data, std::string_view titleKey) {
    ActivityParts::SetTitleVar(*Content(), "text_title", titleKey);
    // The package must have a button for each tag, numbered from btn_0. Buttons beyond the last
    // tag are not touched and keep the visibility they have.
    for (size_t i = 0; i < data.size(); ++i) {
        auto& button = Part<engine::UiComponent>(fmt::format("btn_{}", i));
        FillButton(button, data[i]);
        button.Get("text_end").SetVisible(data[i].IsEnd);
        button.SetGreyed(data[i].IsEnd);
        button.SetVisible(true);
        OnClick(button, &ActiveSumPresenter::OnClickItem, data[i].Type);
    }
}

// Every few seconds an effect flies across the screen, from the lower half of one side to the upper half of the other.
engine::Task<> ActiveSumView::FlyPast() {
    constexpr float margin = 200, effectScale = 200, flightSeconds = 1;
    auto& holder = Part<engine::Graph>("graph_anim_fly");
    CommonTools::CreatEffect(holder, ActivityParts::EffectOf(PackageName(), "Anim"),
                             {effectScale, effectScale, effectScale});
    engine::Rng random;
    for (;;) {
        engine::Vector2 from{-margin, random.Range(Height() / 2, Height())};
        engine::Vector2 to{Width() + margin, random.Range(0.f, Height() / 2)};
        // Swapping just the x values reverses the direction, from right to left, while the flight
        // still starts in the lower half and rises.
        if (random.Range(0, 2) == 1) std::swap(from.x, to.x);
        holder.SetPosition(from);
        // Turns the effect along its path; atan2 gives radians, and the factor makes them degrees.
        // A path 1200 to the right and 600 up has a y difference of -600 and gives about -26.6.
        holder.SetRotation(std::atan2(to.y - from.y, to.x - from.x) * 180 / std::numbers::pi_v<float>);
        holder.SetScale(random.Range(0.5f, 1.2f));
        holder.SetVisible(true);
        co_await TweenPosition(holder, to, flightSeconds).Ease(engine::EaseType::Linear);
        // Stays hidden during the pause and while the next start is set, so the jump to the new
        // place isn't seen.
        holder.SetVisible(false);
        co_await engine::Delay(random.Range(8000, 20'000));
    }
}

void ActiveTagPresenter::OnOpened() {
    _groupId = Activities().ClickGroupId;
    // Must come before the call of OnClickItem below, which does nothing while this is false.
    _clickable = true;
    const ActivityShow* group = Activities().GetActivityWithGroupId(_groupId);
    if (!group) return Close();
    std::vector<ActiveTagStruct> tags;
    for (const EActivityType type : group->ActivityTypes) {
        // Unlike the page of buttons, the tab bar leaves out activities with less than a second
        // left.
        if (Activities().GetRemainTimeWithType(type) < 1) continue;
        const ActivityInfo info = Activities().GetActivityInfo(type);
        tags.push_back(MakeTag(type, info.Title, info.Icon, Activities().GetSortWithType(type)));
    }
    if (tags.empty()) return Close();
    _allData = InOrder(std::move(tags));
    // Opens the first activity in sort order, so the bar doesn't appear without a window below it.
    OnClickItem(_allData.begin()->Key);
}

// The activity's window is separate from the bar and would otherwise stay open without it.
void ActiveTagPresenter::OnClosed() { Activities().CloseAllWindowWithGroupId(_groupId); }

void ActiveTagPresenter::OnClickItem(EActivityType type) {
    if (!_clickable) return;
    // Has to be set before RefreshView, which passes it on to place the highlight.
    _curType = type;
    RefreshView();
    Activities().EnterActivityWithType(type);
}

void ActiveTagPresenter::OnClickClose() {
    // SetClickable(false) blocks closing as well as switching tabs.
    if (_clickable) Close();
}

void ActiveTagPresenter::RefreshReddotWithType(EActivityType type) {
    if (UpdateTag(_allData, type)) RefreshView();
}

void ActiveTagPresenter::RefreshView() { View().SetView(_allData.Values(), _curType); }

void ActiveTagView::SetUIConfig() { SetConfig(HubPackage("ActiveTag_GroupWin"), UILayer::ActiveTag, CacheTime::Once); }

void ActiveTagView::OnCreated() {
    OnClick("btn_return", &ActiveTagPresenter::OnClickClose);
    Part<engine::List>("list").SetRow(
        [this](int index, engine::UiObject& item) { ItemRenderer(index, static_cast<engine::UiComponent&>(item)); });
}

void ActiveTagView::SetView(std::vector<ActiveTagStruct> data, EActivityType selectType) {
    // Both fields must be set before the list gets its count, because ItemRenderer reads them to
    // fill the rows.
    _data = std::move(data);
    _selectType = selectType;
    auto& list = Part<engine::List>("list");
    list.SetCount(int(_data.size()));
    list.FitToRows();
    // The highlight is placed by the selected tab, so the list has to settle first.
    list.Settle();
    // A type without a tag gives an index one past the last row; the highlight moves only if
    // ItemAt returns a tab.
    const auto selected = std::ranges::find(_data, selectType, &ActiveTagStruct::Type);
    if (const engine::UiObject* tab = list.ItemAt(int(selected - _data.begin())))
        OfferTools::MoveHighlight(Part("img_btn_bg"), *tab, true);
}

void ActiveTagView::ItemRenderer(int index, engine::UiComponent& item) {
    const ActiveTagStruct& tag = _data[size_t(index)];
    FillButton(item, tag);
    item.GetController("selected").SetIndex(tag.Type == _selectType);
    OnClick(item, &ActiveTagPresenter::OnClickItem, tag.Type);
}

}   // namespace game
