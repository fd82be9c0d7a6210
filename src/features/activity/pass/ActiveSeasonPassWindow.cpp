/*
 * Runs the window of the festival pass. The presenter turns clicks into calls on Tools, which
 * holds the rules, and RefreshView then reads the state anew and hands it to the view. The view
 * keeps only a copy of the levels and the current level, and SetLevels must fill these before
 * SetExp, ScrollToFocus or a row uses them. Purchases are unlocked in the static Delivery, which
 * works with or without an open window.
 */
#include "features/activity/pass/ActiveSeasonPassWindow.h"

#include "data/analytics/TAEvents.h"
#include "data/blocks/ActiveSeasonPassData.h"
#include "data/items/SimDataManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/ui/control/ProgressBar.h"
#include "features/activity/ActivityParts.h"
#include "features/activity/OperationActivityManager.h"
#include "framework/define/GameConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/SeasonPassCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/rewards/ShowReward.h"

#include <algorithm>

namespace game {

using engine::UiComponent;
using enum SeasonPassLevel;
namespace Tools = ActiveSeasonPassTools;
namespace Reason = TAEvents::NewResChangeReason;

namespace {

constexpr EActivityType activityType = EActivityType::SeasonPass;

OperationActivityManager& Activities() { return OperationActivityManager::Ins(); }
int CurLevel() { return GetData<ActiveSeasonPassData>().SeasonCurLv.Get(); }

// Any track but the base one gets the premium good, so the free track must not be passed.
int GoodOf(SeasonPassLevel track) {
    return track == SeasonPassBase ? GameConfig::Purchase::SeasonPassBaseId : GameConfig::Purchase::SeasonPassHighId;
}

// An order names a track only if its text is also the good's id in decimals, as OnBuyClick sends
// it: for a good with id 7, FuncId is 7 and Ext is "7".
std::optional<SeasonPassLevel> TrackOf(const OrderExtData& order) {
    for (const SeasonPassLevel track : {SeasonPassBase, SeasonPassPremium})
        if (order.FuncId == GoodOf(track) && order.Ext == std::to_string(order.FuncId)) return track;
    return std::nullopt;
}

bool IsOnSale(SeasonPassLevel track) {
    return Tools::CheckSeasonBtnState() != BtnState::Lock && !Tools::CheckSeasonBuy(track);
}

}   // namespace

bool ActiveSeasonPassPresenter::Delivery(const OrderExtData& extData) {
    const std::optional<SeasonPassLevel> track = TrackOf(extData);
    // False leaves the state untouched, both for an unknown order and for a track that isn't on
    // sale. WaitsForNextPass tells the two apart.
    if (!track || !IsOnSale(*track)) return false;
    Tools::BuySeasonPass(*track);
    Activities().RefreshReddotWithType(activityType);
    if (auto* window = GetWindow<ActiveSeasonPassPresenter>()) window->RefreshView();
    return true;
}

// Once a track counts as bought, this is true even for the order that bought it, so it doesn't
// tell whether an order was delivered.
bool ActiveSeasonPassPresenter::WaitsForNextPass(const OrderExtData& extData) {
    const std::optional<SeasonPassLevel> track = TrackOf(extData);
    return track && !IsOnSale(*track);
}

void ActiveSeasonPassPresenter::OnOpened() {
    if (Tools::GetCurSeasonCfgs().empty()) return Close();
    const ActivityInfo info = Activities().GetActivityInfo(activityType);
    View().SetTexts(info.Title, info.Des);
    RefreshView();
    View().ScrollToFocus();
    // This is called before the listener that raises the level.
    _openLife.Keep(ZaveDedi::EventMgr().Add(EventConfig::OnResourceChange, [this] {
        // Without this, the new experience would be shown beside the old level.
        Tools::RefreshSeasonExp();
        RefreshView();
    }));
}

void ActiveSeasonPassPresenter::OnUpdate(float) {
    const int64_t seconds = ActivityParts::SecondsLeft(activityType);
    ActivityParts::ShowTimeLeft(*View().Content(), seconds, true);
    // This is repeated on every update once less than a second is left.
    if (seconds < 1) PayTool::CallOff();
}

// The order isn't read here, since Delivery does the unlocking and refreshes the view.
void ActiveSeasonPassPresenter::OnPaySuccess(const OrderExtData&) {
    SoundManager::Ins().Play("PassUnlocked");
    View().ScrollToFocus();
}

void ActiveSeasonPassPresenter::OnRewardClick(int passLv, SeasonPassLevel track) {
    // The states are read anew, so the click is judged by the present state and not by what the
    // row was filled with.
    const std::vector<SeasonPassStruct> levels = Tools::GetLevelStates();
    const auto level = std::ranges::find(levels, passLv, &SeasonPassStruct::Lv);
    if (level == levels.end()) return;
    // AllItem is indexed by the enum's value: 0 is free, 1 is base and 2 is premium.
    const SeasonPassItem& item = level->AllItem[size_t(track)];
    if (item.IsFuncLock)
        SimTools::ShowStringTipHud("SeasonPass_tag10");
    else if (!item.IsReached)
        SimTools::ShowStringTipHud("SeasonPass_tag11");
    else if (item.CanReceive())
        Receive({item}, Reason::ActiveSeasonPassReceive);
}

void ActiveSeasonPassPresenter::OnGetAllReward() {
    Receive(Tools::GetCanReceive(), Reason::ActiveSeasonPassReceiveAll);
}

// Callers must pass only items that can be received, as nothing is checked here. Rewards with the
// same id are added up: two items with 50 each reach ShowReward as one entry of 100. The refresh
// comes after the claims are recorded, so that it shows them.
void ActiveSeasonPassPresenter::Receive(const std::vector<SeasonPassItem>& items, std::string_view reason) {
    if (items.empty()) return;
    RewardMap sum;
    for (const SeasonPassItem& item : items) {
        for (const ItemsStruct& reward : item.Reward) AddIntDic(sum, reward.Id, reward.Num);
        Tools::ReceiveReward(item.Lv, SeasonPassLevel(item.Track));
    }
    SimTools::ShowReward({.RewardDic = sum}, reason);
    RefreshView();
}

void ActiveSeasonPassPresenter::OnBuyClick(SeasonPassLevel track) {
    // A track that is already bought gives no response. The tip is for a track that is unsold
    // because the pass is locked.
    if (IsOnSale(track))
        PayTool::Pay(GoodOf(track), std::to_string(GoodOf(track)), *this);
    else if (!Tools::CheckSeasonBuy(track))
        SimTools::ShowStringTipHud("Common_End");
}

void ActiveSeasonPassPresenter::RefreshView() {
    const Tools::Levels& levels = Tools::GetCurSeasonCfgs();
    // The fallback row below is looked up even when the level is found, so the table must not be
    // empty by then.
    if (levels.empty()) return;
    // The player's saved level may no longer be in the table.
    const CfgArray<int>& need = levels.Get(CurLevel(), levels.Values().back())->Need;
    View().SetLevels(Tools::GetLevelStates(), CurLevel(), Tools::CheckReceiveReward());
    View().SetTracks(Tools::CheckSeasonBuy(SeasonPassBase), Tools::CheckSeasonBuy(SeasonPassPremium));
    // Need holds the id of the experience item and then the amount: with {5, 100} and 30 of item 5
    // owned, the bar gets 30 and 100.
    View().SetExp(SimDataManager::Ins().GetResItemNum(need[0]), need[1]);
    Activities().RefreshReddotWithType(activityType);
}

void ActiveSeasonPassView::SetUIConfig() {
    SetConfig(ActivityParts::PackageOf(activityType, "ActiveSeasonPassWin"), UILayer::Active, CacheTime::Once);
}

void ActiveSeasonPassView::OnCreated() {
    ActivityParts::CloseBeforeShop(_resBar.emplace(Part<UiComponent>("ResBar")), Presenter());
    ActivityParts::ShowEffects(*Content(), PackageName());
    CloseOnClick("btn_return");
    OnClick("btn_rule", [] { ActivityParts::ShowRules(activityType); });
    OnClick("btn_getAll", &ActiveSeasonPassPresenter::OnGetAllReward);
    for (const auto& [button, track] : {std::pair("btn_second", SeasonPassBase), {"btn_third", SeasonPassPremium}}) {
        Part(button).SetTitle(PayTool::PriceText(GoodOf(track)));
        OnClick(button, &ActiveSeasonPassPresenter::OnBuyClick, track);
    }
    Part<engine::List>("list").SetRow(
        [this](int index, engine::UiObject& item) { RefreshItem(index, static_cast<UiComponent&>(item)); });
}

void ActiveSeasonPassView::SetTexts(std::string_view titleKey, std::string_view desKey) {
    ActivityParts::SetTitleVar(*Content(), "text_title", titleKey);
    // Without a description key, the text in the layout stays.
    if (!desKey.empty()) Part("text_des").SetTitle(Text(desKey));
}

void ActiveSeasonPassView::SetLevels(std::vector<SeasonPassStruct> data, int curLv, bool canReceive) {
    _data = std::move(data);
    _curLv = curLv;
    Part<engine::List>("list").SetCount(int(_data.size()));
    Part("btn_getAll").SetGreyed(!canReceive);
}

void ActiveSeasonPassView::SetTracks(bool isBase, bool isAdvanced) {
    // Each suffix names two parts, such as lock_second and btn_second, so the layout must keep
    // both names in step.
    for (const auto& [name, isBought] : {std::pair("second", isBase), {"third", isAdvanced}}) {
        Part(fmt::format("lock_{}", name)).SetVisible(!isBought);
        auto& button = Part<UiComponent>(fmt::format("btn_{}", name));
        button.GetController("state").SetIndex(isBought);
        button.SetGreyed(isBought);
    }
}

void ActiveSeasonPassView::SetExp(int curExp, int needExp) {
    PassRows::FillExp(Part<engine::ProgressBar>("probar"), _curLv, curExp, needExp);
}

void ActiveSeasonPassView::ScrollToFocus() {
    Part<engine::List>("list").ScrollTo(PassRows::GetFocusIndex(_data, _curLv), false, true);
}

void ActiveSeasonPassView::RefreshItem(int index, UiComponent& row) {
    PassRows::FillLevel(row, _data, index, _curLv, 1);
    // A click passes on the level's number and the track instead of the row's index, and
    // OnRewardClick looks the level up by that number.
    PassRows::FillTracks(row, _data[size_t(index)], [this](const SeasonPassItem& item, int) {
        Presenter().OnRewardClick(item.Lv, SeasonPassLevel(item.Track));
    });
}

}   // namespace game
