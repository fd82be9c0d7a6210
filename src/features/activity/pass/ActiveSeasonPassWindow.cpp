#include "features/activity/pass/ActiveSeasonPassWindow.h"

#include "data/analytics/TAEvents.h"
#include "data/blocks/ActiveSeasonPassData.h"
#include "data/items/SimDataManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/ui/ProgressBar.h"
#include "features/activity/ActivityParts.h"
#include "features/activity/OperationActivityManager.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/SeasonPassCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/rewards/RewardTools.h"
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

int GoodOf(SeasonPassLevel track) {
    return track == SeasonPassBase ? GameConfig::Purchase::SeasonPassBaseId : GameConfig::Purchase::SeasonPassHighId;
}

bool IsOnSale(SeasonPassLevel track) {
    return Activities().CheckSeasonBtnState() != BtnState::Lock && !Activities().CheckSeasonBuy(track);
}

// The place in the list of the first level with something to take, or else of the player's level.
int FirstOfInterest() {
    const std::vector<SeasonPassItem> due = Tools::GetCanReceive();
    const int wanted = due.empty() ? CurLevel() : due.front().Lv;
    const std::vector<int> levels = Tools::GetCurSeasonCfgs().Keys();
    return std::max(0, int(std::ranges::upper_bound(levels, wanted) - levels.begin()) - 1);
}

const char* PageOf(const SeasonPassItem& item) {
    if (item.IsFuncLock) return "unbought";
    if (item.State == SeasonPassState::Lock) return "unreached";
    return item.State == SeasonPassState::Received ? "received" : "due";
}

}   // namespace

bool ActiveSeasonPassPresenter::Delivery(const OrderExtData& extData) {
    for (const SeasonPassLevel track : {SeasonPassBase, SeasonPassPremium}) {
        if (extData.FuncId != GoodOf(track) || extData.Ext != std::to_string(GoodOf(track)) || !IsOnSale(track))
            continue;
        Activities().BuySeasonPass(track);
        Activities().RefreshReddotWithType(activityType);
        if (auto* window = GetWindow<ActiveSeasonPassPresenter>()) window->RefreshView();
        return true;
    }
    return false;
}

void ActiveSeasonPassPresenter::OnOpened() {
    if (Tools::GetCurSeasonCfgs().empty()) return Close();
    const ActivityInfo info = Activities().GetActivityInfo(activityType);
    View().SetTexts(info.Title, info.Des);
    RefreshView();
    View().ScrollView(FirstOfInterest());
    // The newest listener is called first, so the level may not have risen yet.
    _openLife.Keep(ZaveDedi::EventMgr().Add(EventConfig::OnResourceChange, [this] {
        Activities().RefreshSeasonExp();
        RefreshView();
    }));
}

void ActiveSeasonPassPresenter::OnUpdate(float) {
    ActivityParts::ShowTimeLeft(*View().Content(), ActivityParts::SecondsLeft(activityType), Text("Common_Left_Time"));
}

void ActiveSeasonPassPresenter::OnPaySuccess(const OrderExtData&) {
    SoundManager::Ins().Play("PassUnlocked");
    View().ScrollView(FirstOfInterest());
}

void ActiveSeasonPassPresenter::OnRewardClick(int passLv, SeasonPassLevel track) {
    const std::vector<SeasonPassStruct> levels = Tools::GetLevelStates();
    const auto level = std::ranges::find(levels, passLv, &SeasonPassStruct::Lv);
    if (level == levels.end()) return;
    const SeasonPassItem& item = level->AllItem[size_t(track)];
    if (item.IsFuncLock)
        SimTools::ShowStringTipHud("SeasonPass_tag10");
    else if (item.State == SeasonPassState::Lock)
        SimTools::ShowStringTipHud("SeasonPass_tag11");
    else if (item.State == SeasonPassState::CanReceive)
        Receive({item}, Reason::ActiveSeasonPassReceive);
}

void ActiveSeasonPassPresenter::OnGetAllReward() {
    Receive(Tools::GetCanReceive(), Reason::ActiveSeasonPassReceiveAll);
}

void ActiveSeasonPassPresenter::Receive(const std::vector<SeasonPassItem>& items, std::string_view reason) {
    if (items.empty()) return;
    RewardMap sum;
    for (const SeasonPassItem& item : items) {
        for (const CfgArray<int>& reward : item.Reward) AddIntDic(sum, reward[0], reward[1]);
        Activities().ReceiveReward(item.Lv, item.Grade);
    }
    SimTools::ShowReward({.RewardDic = sum}, reason);
    RefreshView();
}

void ActiveSeasonPassPresenter::OnBuyClick(SeasonPassLevel track) {
    if (IsOnSale(track))
        PayTool::Pay(GoodOf(track), std::to_string(GoodOf(track)), *this);
    else if (!Activities().CheckSeasonBuy(track))
        SimTools::ShowStringTipHud("Common_End");
}

void ActiveSeasonPassPresenter::RefreshView() {
    const Tools::Levels& levels = Tools::GetCurSeasonCfgs();
    if (levels.empty()) return;
    // The table may have lost the player's level since it was saved.
    const CfgArray<int>& need = levels.Get(CurLevel(), levels.Values().back())->Need;
    View().SetLevels(Tools::GetLevelStates(), CurLevel(), Activities().CheckReceiveReward());
    View().SetTracks(Activities().CheckSeasonBuy(SeasonPassBase), Activities().CheckSeasonBuy(SeasonPassPremium));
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
    if (!desKey.empty()) Part("text_des").SetTitle(Text(desKey));
}

void ActiveSeasonPassView::SetLevels(std::vector<SeasonPassStruct> data, int curLv, bool canReceive) {
    _data = std::move(data);
    _curLv = curLv;
    Part<engine::List>("list").SetCount(int(_data.size()));
    Part("probar/text_lv").SetTitle(std::to_string(curLv));
    Part("btn_getAll").SetGreyed(!canReceive);
}

void ActiveSeasonPassView::SetTracks(bool isBase, bool isAdvanced) {
    for (const auto& [name, isBought] : {std::pair("second", isBase), {"third", isAdvanced}}) {
        Part(fmt::format("lock_{}", name)).SetVisible(!isBought);
        auto& button = Part<UiComponent>(fmt::format("btn_{}", name));
        button.GetController("state").SetIndex(isBought);
        button.SetGreyed(isBought);
    }
}

void ActiveSeasonPassView::SetExp(int curExp, int needExp) {
    auto& bar = Part<engine::ProgressBar>("probar");
    bar.SetValue(needExp == 0 ? 0 : curExp * 100 / needExp);
    bar.Get("text_value").SetTitle(fmt::format("{}/{}", curExp, needExp));
}

void ActiveSeasonPassView::ScrollView(int index) { Part<engine::List>("list").ScrollTo(index, false, true); }

void ActiveSeasonPassView::RefreshItem(int index, UiComponent& item) {
    const SeasonPassStruct& level = _data[size_t(index)];
    const bool isLast = index + 1 == int(_data.size());

    // The line runs from halfway to the level before to halfway to the next one.
    const float from = float(level.Lv) - (index == 0 ? 1.f : 0.5f), to = float(level.Lv) + 0.5f;
    const float filled = isLast && _curLv >= level.Lv ? 1 : std::clamp((float(_curLv) - from) / (to - from), 0.f, 1.f);
    item.Get("line_bar").SetScale(1, filled);
    item.Get("line_cur").SetVisible(isLast || _data[size_t(index) + 1].Lv > _curLv);
    item.GetController("state").SetIndex(_curLv < level.Lv);
    item.Get("text_level").SetTitle(std::to_string(level.Lv));

    for (const SeasonPassItem& track : level.AllItem) {
        auto& list = item.Get<engine::List>(fmt::format("list_{}", int(track.Grade)));
        list.ReturnAll();
        for (const CfgArray<int>& reward : track.Reward) RefreshEntry(track, reward, list.TakeItem());
    }
}

void ActiveSeasonPassView::RefreshEntry(const SeasonPassItem& item, const CfgArray<int>& reward, UiComponent& entry) {
    RewardShow show = RewardTools::GetRewardShowById(reward[0], reward[1]);
    show.Selected = show.ShowMask = item.State == SeasonPassState::Received;
    auto& label = entry.Get<UiComponent>("reward");
    RewardTools::SetRewardLabel(label, show, false);
    entry.GetController("state").SetPage(PageOf(item));
    OnClick(label, &ActiveSeasonPassPresenter::OnRewardClick, item.Lv, item.Grade);
}

}   // namespace game
