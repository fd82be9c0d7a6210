/*
 * Runs the window of the first week: seven day buttons, a task page and a gift page for each day,
 * and one point bar for the whole week. The presenter keeps the chosen day and tab, and ShowPage
 * fills the page on show before it updates the red dots and timers. Claims and purchases change
 * the data first and then come back to ShowPage or RefreshRed. A gift can be had by payment, video
 * or item, and the paid way returns through OnPaySuccess after the order is delivered.
 */
#include "features/task/SevenDayTaskWindow.h"

#include "data/analytics/Analytics.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerManager.h"
#include "engine/text/Date.h"
#include "engine/ui/control/Graph.h"
#include "features/shop/ADTool.h"
#include "features/task/SevenDayGift.h"
#include "features/task/TaskManager.h"
#include "features/task/TaskTool.h"
#include "framework/event/EventConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/ShopGiftPackCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/items/ResLack.h"
#include "ui_common/rewards/RewardAnimWindow.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/rewards/ShowReward.h"
#include "ui_common/tools/AssetPaths.h"
#include "ui_common/tools/CommonTools.h"
#include "ui_common/tools/OfferTexts.h"
#include "ui_common/tools/UiEffects.h"

#include <fmt/format.h>

#include <algorithm>

namespace game {

using engine::UiComponent;

namespace {

constexpr SubTaskType week = SubTaskType::SevenDayTask;
constexpr double secondsBetweenSwitches = 0.5;

// The pages of a day button's "state" controller, in its order.
enum DayPage { Selected, Unlocked, Locked };

// Holds one entry per unlocked day, with day n at index n - 1. Its size therefore tells the view
// which days are locked.
std::vector<SevenRedStruct> GetSevenRed() {
    std::vector<SevenRedStruct> reds;
    for (int day = 1; day <= TaskManager::GetUnlockedDays(); ++day)
        reds.push_back({TaskManager::Ins().HasCompletedTask(day), SevenDayGift::HasRedDot(day)});
    return reds;
}

// From one day on, only whole days are shown: 100000 seconds read as 1 day. Below that it is a
// clock, and a negative rest is shown as zero.
std::string DaysLeftText(int64_t seconds) {
    return Text("Common_Left_Time3") + (seconds >= engine::SecondsPerDay
                                            ? Text("Task7Day3", seconds / engine::SecondsPerDay)
                                            : CommonTools::Time2String(int(std::max<int64_t>(seconds, 0)), 3));
}

// Money is checked first because its amount is not a quantity but the MoneyTemplate id that
// PayTool turns into a price. For the other currencies an amount of 0 reads as free.
std::string PriceText(const ShopGiftPackCfg& gift) {
    const int currency = gift.Price[0], amount = gift.Price[1];
    if (currency == SevenDayGift::Money) return PayTool::PriceText(amount);
    if (amount == 0) return Text("Common_Free");
    return currency == SevenDayGift::Video ? std::to_string(amount) : ItemPriceText(currency, amount);
}

// Empty for money.
std::string CurrencyIcon(int currency) {
    if (currency == SevenDayGift::Money) return {};
    return currency == SevenDayGift::Video ? PathDF::Common + "setting_tv"
                                           : RewardTools::GetRewardShowById(currency, 0).Icon;
}

}   // namespace

void SevenDayTaskPresenter::OnCreated() { PlayerManager::Ins().ResetSevenActivityShowTime(); }

// It opens on the first page with a red dot, or on the newest tasks.
void SevenDayTaskPresenter::Open() {
    const std::vector<SevenRedStruct> reds = GetSevenRed();
    const auto first = std::ranges::find_if(reds, [](const SevenRedStruct& red) { return red.Task || red.Gift; });
    // Days count from 1, so index 2 is day 3. Without any dot the number of entries is itself the
    // newest unlocked day.
    _day = int(first == reds.end() ? reds.size() : size_t(first - reds.begin()) + 1);
    // If a day has both dots, its tasks go first.
    _tab = first == reds.end() || first->Task ? SevenDayTab::Tasks : SevenDayTab::Gift;
    // Lets the first switch through at once, whatever pause was left from the last time the window
    // was open.
    _nextSwitchTime = 0;
    ShowPage(false);
    View().Points().Show(week, false);
    _openLife.Keep(ZaveDedi::EventMgr().Add(EventConfig::DailyChange, [this] { ShowPage(false); }));
}

// The days of the week begin at the hour of the player's registration, not at midnight.
void SevenDayTaskPresenter::OnUpdate(float) {
    if (!_timer.Tick()) return;
    UpdateTimer();
    // A day may unlock while the window is open. Only the buttons are refreshed then, so the page
    // that the player is reading stays as it is.
    if (_unlockDays != TaskManager::GetUnlockedDays()) RefreshRed();
}

void SevenDayTaskPresenter::ClickTask(int taskId) {
    if (!View().Tasks().AcceptTap()) return;
    TaskManager& tasks = TaskManager::Ins();
    // The positions and the points are read before TaskBtnClick, which changes the tasks and may
    // add points. The gain can only be found by comparing before and after.
    const std::vector<engine::Vector2> starts = View().Tasks().GetRewardPositions(taskId);
    const int pointsBefore = TaskManager::GetPoints(week);
    if (!tasks.TaskBtnClick(week, taskId, starts)) return;
    const int points = TaskManager::GetPoints(week);
    // With 30 points before and 40 after, 10 fly to the icon. A click that brought no points, or a
    // row without reward icons, skips the flight but is still tracked and redrawn.
    if (points > pointsBefore && !starts.empty())
        ShowRewardFlight({.StartPos = starts.front(),   // the bags list the points first
                          .EndPos = View().Points().GetIconPos(),
                          .Id = TaskTool::GetPointsItem(week),
                          .Num = points - pointsBefore,
                          .IsScale = true,
                          .IsUpSpring = true});
    Analytics::Track(TAEvents::Task7DayFinish, TAParams::Task7DayFinish{taskId, _unlockDays});
    Analytics::Track(TAEvents::Task7DayActivity, TAParams::Task7DayActivity{points, _unlockDays});
    View().Points().Show(week, true);
    // Both the list and the dots are drawn from the data after the claim, so this part has to stay
    // below TaskBtnClick.
    View().Tasks().ShowClaim(taskId, tasks.GetSevenDayTaskData(_day));
    RefreshRed();
}

void SevenDayTaskPresenter::ClickBox(int index) {
    PointBar& points = View().Points();
    // Claims the box if it can be had. Without a result nothing was claimed, and the tap shows the
    // box's content instead.
    const std::optional<RewardMap> rewards =
        TaskManager::Ins().GetSevenDayReward(points.GetBoxPos(index), index, View().PackageName(), PointBar::BoxName);
    if (!rewards) return points.ShowBoxReward(index);
    SoundManager::Ins().PlayEft(SoundNameDefine::OrderCompleted);
    // The report counts boxes from 1, while the index counts from 0.
    TAParams::Task7DayBox report{index + 1, _unlockDays, {}};
    for (const auto& [id, count] : *rewards) report.task7day_reward.push_back({id, count});
    Analytics::Track(TAEvents::Task7DayBox, report);
    // Only boxes that show their item get the reward window. IsAddRwd is off because the rewards
    // here are those that GetSevenDayReward has returned.
    if (TaskTool::GetActivityRewards(week)[size_t(index)].ShowsItem)
        SimTools::ShowReward({.RewardDic = *rewards, .IsAddRwd = false}, {});
    points.Show(week, true);
    ShowPage(false);   // its gold may have completed a task
}

void SevenDayTaskPresenter::OnGiftBtnClick() {
    if (!_curGift || GetWindow<RewardPopPresenter>()) return;   // the pop-up needs a frame to cover the button
    // Sold out is checked before expired, so a gift that was bought and then ran out of time is
    // still reported as used up. SetGift picks its button text in the same order.
    if (GiftPackTool::GetResidueNum(*_curGift) == 0) return SimTools::ShowStringTipHud("Tips_times_error_1");
    if (_isGiftExpired) return SimTools::ShowStringTipHud("Tips_times_out_1");
    ClickGift();
}

// The second number of the order's text is the gift's id. Granting is done by
// SevenDayGift::Delivery; this only reports the purchase and redraws the page.
void SevenDayTaskPresenter::OnPaySuccess(const OrderExtData& extData) {
    UpdateGift(PayTool::ReadNumbers(extData.Ext, 2).at(1));
}

// The checks run from cheapest to strictest: the page already shown is ignored, a locked day gets
// a tip, and only a real switch meets the pause. Day 5 with 3 days unlocked tells the player that
// 2 are missing.
void SevenDayTaskPresenter::ClickSwitchBtn(int day, SevenDayTab tab) {
    if (day == _day && tab == _tab) return;
    if (day > _unlockDays)
        return SimTools::ShowStringTipHud({.Content = Text("Task7Day5", day - _unlockDays), .LanguageId = "Task7Day5"});
    if (engine::Clock::UnscaledTime() < _nextSwitchTime) return;
    _nextSwitchTime = engine::Clock::UnscaledTime() + secondsBetweenSwitches;
    // ShowPage fills only the tab on show, so the list may have missed a change of day while the
    // gift was visible.
    if (_tab == SevenDayTab::Gift) View().Tasks().Show({});   // they may be another day's
    _day = day;
    _tab = tab;
    ShowPage(true);
    if (tab == SevenDayTab::Gift) View().Part<UiComponent>("action").GetTransition("show_gift").Play();
}

// Draws the chosen tab first and the dots after it. SetGiftView marks the gift as seen, so
// RefreshRed must follow for its dot to go out at once.
void SevenDayTaskPresenter::ShowPage(bool isAnimated) {
    if (_tab == SevenDayTab::Gift)
        SetGiftView();
    else
        View().Tasks().Show(TaskManager::Ins().GetSevenDayTaskData(_day), isAnimated);
    RefreshRed();
    UpdateTimer();
}

void SevenDayTaskPresenter::RefreshRed() {
    // Kept together with the dots, as OnUpdate compares against it to notice a newly unlocked day.
    _unlockDays = TaskManager::GetUnlockedDays();
    View().SetSwitchBtn(_day, _tab, GetSevenRed());
}

void SevenDayTaskPresenter::UpdateTimer() {
    View().SetTimer(TaskManager::GetSevenDaySeconds());
    // _curGift stays set on the task tab after a gift was shown, so its countdown is kept up to
    // date there as well.
    if (_curGift) View().SetGiftCountDown(SevenDayGift::GetRemainSeconds(*_curGift));
}

void SevenDayTaskPresenter::SetGiftView() {
    const std::optional<GiftStruct> gift = SevenDayGift::GetGift(_day);
    // Stays null for a day without a gift, which makes OnGiftBtnClick ignore taps and UpdateTimer
    // skip the countdown. The view keeps its former texts in that case.
    _curGift = gift ? gift->Config : nullptr;
    if (!gift) return;
    _isGiftExpired = SevenDayGift::GetRemainSeconds(*_curGift) < 1;
    // Comes before the city refresh, whose red dot asks whether this gift was seen.
    PlayerManager::Ins().UpdateOldGift(gift->Id);
    CityEntries::Refresh("Task7Day");
    View().SetGift(*gift, _isGiftExpired);
}

void SevenDayTaskPresenter::ClickGift() {
    // The callback takes this copy of the pointer and not `this`, because it may run when the
    // window is already closed.
    const ShopGiftPackCfg* gift = _curGift;
    const auto grant = [gift] {
        // Checked again at the time of granting, since the gift may have been taken while the
        // video was running.
        if (GiftPackTool::GetResidueNum(*gift) == 0) return;
        SevenDayGift::GetReward(*gift);
        UpdateGift(gift->ID);
    };
    const int currency = gift->Price[0], amount = gift->Price[1];
    if (currency == SevenDayGift::Money)
        PayTool::Pay(amount, fmt::format("{};{}", amount, gift->ID), *this);
    else if (currency == SevenDayGift::Video)
        ADTool::CheckOrShowAdConfirmDialog(Text("R7_AD_Tip1"), grant);
    else if (SimDataManager::Ins().TrySpend(currency, amount, TAEvents::NewResChangeReason::SevenTaskGiftReceive))
        grant();
    else
        PopUpTools::CheckResLackPop(currency, amount);
}

// After a video the window may be gone.
void SevenDayTaskPresenter::UpdateGift(int giftId) {
    // Tracked before the window is looked up, so a purchase is reported even if the window has
    // been closed.
    Analytics::Track(TAEvents::Task7DayBuy, TAParams::Task7DayBuy{giftId});
    if (auto* window = GetWindow<SevenDayTaskPresenter>()) window->ShowPage(false);
}

void SevenDayTaskView::OnCreated() {
    _action = &Part<UiComponent>("action");
    _tasks.emplace(_action->Get<engine::List>("list_task"), "Common_Go", "Common_Get", "#FE1612",
                   [this](int taskId) { Presenter().ClickTask(taskId); });
    _points.emplace(*_action, PackageName(), [this](int index) { Presenter().ClickBox(index); });
    CloseOnClick("action/btn_close");
    OnClick("action/btn_mod1", &SevenDayTaskPresenter::ClickTab, SevenDayTab::Tasks);
    OnClick("action/btn_mod2", &SevenDayTaskPresenter::ClickTab, SevenDayTab::Gift);
    OnClick("action/btn_gift", &SevenDayTaskPresenter::OnGiftBtnClick);
    // The buttons are items of "list_btn", which has to hold at least seven of them when the
    // window is created.
    for (int day = 1; day <= TaskTool::SevenDays; ++day) {
        DayButton(day).Get("text_date").SetTitle(std::to_string(day));
        OnClick(DayButton(day), &SevenDayTaskPresenter::ClickDay, day);
    }
    DayButton(TaskTool::SevenDays).GetController("seven").SetIndex(1);
    using CommonTools::EffectPath;
    CommonTools::CreatEffect(_action->Get<engine::Graph>("starEffect"), EffectPath("City/eff_xingxing_7"), {1, 1, 1});
    CommonTools::CreatEffect(_action->Get<engine::Graph>("lightEffect"), EffectPath("City/eff_guangshu"), {60, 60, 60});
}

void SevenDayTaskView::SetSwitchBtn(int day, SevenDayTab tab, const std::vector<SevenRedStruct>& reds) {
    // Locked days have no entry in `reds`, so they get a struct without dots instead of a read
    // past the end.
    const auto redOf = [&](int each) { return each <= int(reds.size()) ? reds[size_t(each - 1)] : SevenRedStruct(); };
    for (int each = 1; each <= TaskTool::SevenDays; ++each) {
        UiComponent& button = DayButton(each);
        // The chosen day wins over its lock state; for the others, with 3 entries days 1 to 3 are
        // unlocked and 4 to 7 locked.
        button.GetController("state").SetIndex(each == day ? Selected : each <= int(reds.size()) ? Unlocked : Locked);
        button.Get("loader_reddot").SetVisible(redOf(each).Task || redOf(each).Gift);
    }
    _action->GetController("tab").SetIndex(int(tab));
    const auto setTab = [this](std::string_view name, bool isSelected, bool hasRedDot) {
        auto& button = _action->Get<UiComponent>(name);
        // Page 0 is the selected look, hence the negation.
        button.GetController("selected").SetIndex(!isSelected);
        button.GetController("state").SetIndex(hasRedDot);
    };
    setTab("btn_mod1", tab == SevenDayTab::Tasks, redOf(day).Task);
    setTab("btn_mod2", tab == SevenDayTab::Gift, redOf(day).Gift);
}

void SevenDayTaskView::SetTimer(int64_t seconds) { _action->Get("text_timer").SetTitle(DaysLeftText(seconds)); }

void SevenDayTaskView::SetGift(const GiftStruct& gift, bool isExpired) {
    const ShopGiftPackCfg& row = *gift.Config;
    const bool isSoldOut = gift.ResidueNum == 0, isForSale = !isSoldOut && !isExpired;
    if (!gift.RwdDic.empty()) {
        // The label has room for one item and shows the last key of the map. A gift without
        // rewards leaves the label untouched.
        const int item = gift.RwdDic.Keys().back();
        RewardShow reward = RewardTools::GetRewardShowById(item, gift.RwdDic.Get(item));
        reward.Selected = reward.ShowMask = isSoldOut;
        RewardTools::SetRewardLabel(_action->Get<UiComponent>("lab_gift"), reward, true);
    }
    _action->Get("text_gift_title").SetTitle(Text(row.Name));
    _action->GetController("discount").SetIndex(!row.Discount.empty());
    if (!row.Discount.empty())
        _action->Get("text_title_discount")
            .SetTitle(fmt::format("[size=60][color=#ffe78a]{}[/color][/size]<br>[color=#ff97b8]{}", Text(row.Discount),
                                  Text("chapter_gift_value")));
    _action->Get("text_gift_times").SetTitle(Text("Common_Forever_Limit_Buy", gift.ResidueNum));
    _action->Get("text_gift_times").SetVisible(!isSoldOut);

    const bool isMoney = row.Price[0] == SevenDayGift::Money;
    // The old price is read differently by currency: for money its first number is printed as
    // dollars, otherwise its second number is the amount.
    _action->Get("text_original_price")
        .SetTitle(isMoney ? fmt::format("${}", row.OldPrice[0]) : std::to_string(row.OldPrice[1]));
    _action->Get("loader_original").SetIcon(CurrencyIcon(row.Price[0]));
    _action->Get("loader_original").SetVisible(!isMoney);

    auto& button = _action->Get<UiComponent>("btn_gift");
    button.SetGreyed(!isForSale);
    // The price stands on the button only while the gift can be bought. After that the text gives
    // the reason, with sold out ahead of expired.
    button.SetTitle(isForSale ? PriceText(row) : Text(isSoldOut ? "Common_Sold_Out" : "Common_Expired"));
    button.SetIcon(CurrencyIcon(row.Price[0]));
    // The layout with an icon is used only for a price in items or videos above zero. Free, paid,
    // sold out and expired gifts show the text alone.
    button.GetController("currency").SetPage(isForSale && !isMoney && row.Price[1] > 0 ? "item" : "none");
}

void SevenDayTaskView::SetGiftCountDown(int64_t seconds) {
    // Uses the same limit of one second as SetGiftView, so text and button agree on when a gift
    // has ended.
    _action->Get("text_gift_countdown")
        .SetTitle(seconds < 1 ? "[color=#FF0000]" + Text("Tips_times_out_1") : DaysLeftText(seconds));
}

// Days count from 1 and list items from 0. The cast needs every item of the list to be a
// component.
UiComponent& SevenDayTaskView::DayButton(int day) const {
    return static_cast<UiComponent&>(*_action->Get<engine::List>("list_btn").ItemAt(day - 1));
}

}   // namespace game
