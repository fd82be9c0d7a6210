#include "features/ladder/season/ArenaSeasonPassWindow.h"

#include "data/analytics/TAEvents.h"
#include "data/items/SimDataManager.h"
#include "engine/ui/ProgressBar.h"
#include "features/ladder/SeasonManager.h"
#include "features/ladder/season/ArenaSeasonPassManager.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/ArenaSeasonCfg.h"
#include "tables/ArenaSeasonPassCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/rewards/ShowReward.h"

#include <fmt/format.h>

#include <algorithm>

namespace game {

using engine::List;
using engine::UiComponent;
using GameConfig::Purchase::ArenaSeasonPassBaseId;
using GameConfig::Purchase::ArenaSeasonPassLvId;
using enum ArenaSeasonPassLevel;
namespace Reason = TAEvents::NewResChangeReason;

namespace {

struct LevelOffer {
    ArenaSeasonPassBuyLv Kind;
    std::string_view Button;
};
constexpr LevelOffer diamondOffers[] = {{ArenaSeasonPassBuyLv::Level1, "BuyLvMain/ActMain/buy_1"},
                                        {ArenaSeasonPassBuyLv::Level2, "BuyLvMain/ActMain/buy_5"},
                                        {ArenaSeasonPassBuyLv::Level3, "BuyLvMain/ActMain/buy_10_item"}};

ArenaSeasonPassManager& Pass() { return ArenaSeasonPassManager::Ins(); }

ArenaSeasonPassItem ItemOf(const ArenaSeasonPassCfg& row, ArenaSeasonPassLevel track) {
    ArenaSeasonPassItem item{
        {}, Pass().GetState(row.Level, track), track != SeasonPassFree && !Pass().CheckSeasonBuy(track)};
    for (const CfgArray<int>& reward : track == SeasonPassFree ? row.Free : row.Base)
        item.Reward.push_back(RewardTools::GetRewardShowById(reward[0], reward[1]));
    return item;
}

bool HasClaim(const ArenaSeasonPassStruct& row) {
    return std::ranges::count(row.AllItem, ArenaSeasonPassState::CanReceive, &ArenaSeasonPassItem::State) > 0;
}

std::string_view PageOf(const ArenaSeasonPassItem& item) {
    if (item.IsFuncLock) return "unbought";
    if (item.State == ArenaSeasonPassState::Lock) return "lock";
    return item.State == ArenaSeasonPassState::Received ? "received" : "ready";
}

}   // namespace

void ArenaSeasonPassPresenter::Open() {
    if (!Pass().CheckSeasonOpen()) return Close();
    const SeasonManager& seasons = SeasonManager::Ins();
    _seasonEnd = seasons.CurrentEndTimestamp;
    _shownSecond = 0;
    View().SetSeason(Text(seasons.CurrentSeasonCfg->NameKey), ArenaSeasonPassTools::GetIconRole());
    View().RefreshBuyViewShow(false);
    View().ScrollView(RefreshView());
    _openLife.Keep(ZaveDedi::EventMgr().Add(EventConfig::OnResourceChange, [this] { OnResourceChange(); }));
}

void ArenaSeasonPassPresenter::OnUpdate(float) {
    const int64_t now = CommonTools::GetUtcTimeStamp();
    if (!GetIsLoadDone() || std::exchange(_shownSecond, now) == now) return;
    if (now >= _seasonEnd) return Close();
    View().RefreshTime(CommonTools::GetRemainFormatTime(_seasonEnd - now));
}

void ArenaSeasonPassPresenter::OnClosed() { CityEntries::Refresh("ArenaSeasonPass"); }

void ArenaSeasonPassPresenter::ReceiveReward(int level, ArenaSeasonPassLevel track) {
    RewardMap rewards;
    Pass().ReceiveReward(level, track, rewards);
    if (!rewards.empty()) SimTools::ShowReward({.RewardDic = rewards}, Reason::ArenaSeasonPassReceive);
    RefreshView();
}

void ArenaSeasonPassPresenter::OnGetAllReward() {
    RewardMap rewards;
    for (int level = 1; level <= Pass().GetProgress().Level; ++level)
        for (const ArenaSeasonPassLevel track : ArenaSeasonPassTools::Tracks)
            Pass().ReceiveReward(level, track, rewards);
    if (!rewards.empty()) SimTools::ShowReward({.RewardDic = rewards}, Reason::ArenaSeasonPassReceiveAll);
    RefreshView();
}

void ArenaSeasonPassPresenter::OnBaseBtnClick() {
    if (!Pass().CheckSeasonOpen() || Pass().CheckSeasonBuy(SeasonPassBase)) return;
    PayTool::Pay(ArenaSeasonPassBaseId, std::to_string(ArenaSeasonPassBaseId), *this);
}

void ArenaSeasonPassPresenter::BuyLv(ArenaSeasonPassBuyLv type) {
    if (!Pass().CanBuyLv()) return;
    if (type == ArenaSeasonPassBuyLv::Level4) {
        if (Pass().GetMoneyBuyLvRemainTimes() > 0)
            PayTool::Pay(ArenaSeasonPassLvId, std::to_string(ArenaSeasonPassLvId), *this);
        return;
    }
    const int price = ArenaSeasonPassTools::GetBuyLvNeedDiamond(type);
    if (!SimDataManager::Ins().TrySpend(GameConfig::ItemId::Diamond, price, Reason::ArenaSeasonPassBuyLv))
        return SimTools::ShowStringTipHud("TIPS_PURCHASE_FAIL");
    Pass().CheckBuyLv(type);
    OnBought();
}

void ArenaSeasonPassPresenter::OnPaySuccess(const OrderExtData&) { OnBought(); }

int ArenaSeasonPassPresenter::RefreshView() {
    const ArenaSeasonPassTools::Levels* levels = ArenaSeasonPassTools::GetCurSeasonCfgs();
    if (!levels) return 0;
    std::vector<ArenaSeasonPassStruct> rows;
    for (const auto& [level, row] : *levels)
        rows.push_back({level, {ItemOf(*row, SeasonPassFree), ItemOf(*row, SeasonPassBase)}});
    const CityProgress progress = Pass().GetProgress();
    auto shown = std::ranges::find_if(rows, HasClaim);
    if (shown == rows.end()) shown = std::ranges::find(rows, progress.Level, &ArenaSeasonPassStruct::Lv);
    const int index = int(shown - rows.begin());
    View().RefreshView(std::move(rows), progress, Pass().CheckSeasonBuy(SeasonPassBase), Pass().CanBuyLv());
    OnResourceChange();
    return index;
}

void ArenaSeasonPassPresenter::OnResourceChange() {
    View().RefreshBuyLv(SimDataManager::Ins().GetResItemNum(GameConfig::ItemId::Diamond),
                        Pass().GetMoneyBuyLvRemainTimes());
}

void ArenaSeasonPassPresenter::OnBought() {
    RefreshView();
    View().RefreshBuyViewShow(false);
    View().Content()->GetTransition("bought").Play();
    SoundManager::Ins().Play("LevelUp");
}

void ArenaSeasonPassView::OnCreated() {
    _resBar.emplace(Part<UiComponent>("ResBar"));
    _resBar->SetShopCallback([this] { Close(); });
    CloseOnClick("btn_return");
    OnClick("btn_second", &ArenaSeasonPassPresenter::OnBaseBtnClick);
    OnClick("btn_getAll", &ArenaSeasonPassPresenter::OnGetAllReward);
    OnClick("btn_buyLv", [this] { RefreshBuyViewShow(true); });
    OnClick("BuyLvMain/ActMain/btn_close", [this] { RefreshBuyViewShow(false); });
    OnClick("BuyLvMain/ActMain/buy_10_money", &ArenaSeasonPassPresenter::BuyLv, ArenaSeasonPassBuyLv::Level4);
    Part("btn_second").SetTitle(PayTool::PriceText(ArenaSeasonPassBaseId));
    Part("BuyLvMain/ActMain/buy_10_money").SetTitle(PayTool::PriceText(ArenaSeasonPassLvId));
    for (const LevelOffer& offer : diamondOffers) {
        OnClick(offer.Button, &ArenaSeasonPassPresenter::BuyLv, offer.Kind);
        Part(offer.Button).SetTitle(std::to_string(ArenaSeasonPassTools::GetBuyLvNeedDiamond(offer.Kind)));
    }
    Part<List>("list").SetRow(
        [this](int index, engine::UiObject& item) { RefreshItem(index, static_cast<UiComponent&>(item)); });
}

void ArenaSeasonPassView::SetSeason(std::string_view name, std::string_view picture) {
    Part("text_season").SetTitle(name);
    Part("icon_role").SetIcon(PathDF::ArenaSeasonPass + picture);
}

void ArenaSeasonPassView::RefreshView(std::vector<ArenaSeasonPassStruct> rows, CityProgress progress, bool isBought,
                                      bool canBuyLv) {
    _data = std::move(rows);
    _curLv = progress.Level;
    Part("btn_second").SetVisible(!isBought);
    Part("btn_buyLv").SetVisible(isBought && canBuyLv);
    Part("text_complete").SetVisible(isBought && !canBuyLv);
    Part("loader_unbought").SetVisible(!isBought);
    auto& bar = Part<engine::ProgressBar>("probar");
    bar.SetValue(progress.Max == 0 ? 0 : progress.Value * 100 / progress.Max);
    bar.Get("text_value").SetTitle(fmt::format("{}/{}", progress.Value, progress.Max));
    bar.Get("text_lv").SetTitle(std::to_string(progress.Level));
    Part<List>("list").SetCount(int(_data.size()));
}

void ArenaSeasonPassView::RefreshBuyLv(int diamonds, int moneyBuyRemains) {
    for (const LevelOffer& offer : diamondOffers) {
        const bool isAffordable = diamonds >= ArenaSeasonPassTools::GetBuyLvNeedDiamond(offer.Kind);
        Part<UiComponent>(offer.Button).GetController("state").SetIndex(isAffordable);
    }
    auto& panel = Part<UiComponent>("BuyLvMain/ActMain");
    panel.GetController("moneyShow").SetIndex(moneyBuyRemains > 0);
    panel.Get("buy_10_money_left_time").SetTitle(Text("Common_Left") + std::to_string(std::max(moneyBuyRemains, 0)));
}

void ArenaSeasonPassView::RefreshBuyViewShow(bool isShown) {
    auto& panel = Part<UiComponent>("BuyLvMain");
    panel.SetVisible(isShown);
    if (isShown) panel.GetTransition("Open").Play();
}

// One row before it stays in view, so that the player sees where he has come from.
void ArenaSeasonPassView::ScrollView(int index) { Part<List>("list").ScrollTo(std::max(index - 1, 0), false, true); }

void ArenaSeasonPassView::RefreshItem(int index, UiComponent& item) {
    const ArenaSeasonPassStruct& row = _data[size_t(index)];
    item.Get("text_level").SetTitle(std::to_string(row.Lv));
    item.GetController("state").SetIndex(_curLv < row.Lv);
    // The line ends at the player's level, and runs to the bottom once he has reached the last.
    const bool isFinished = size_t(index) + 1 == _data.size() && _curLv >= row.Lv;
    item.Get("line_bar").SetScale(1, isFinished ? 1 : std::clamp(float(_curLv - row.Lv) + 0.5f, 0.f, 1.f));
    for (const ArenaSeasonPassLevel track : ArenaSeasonPassTools::Tracks) FillTrack(item, row, track);
}

void ArenaSeasonPassView::FillTrack(UiComponent& item, const ArenaSeasonPassStruct& row, ArenaSeasonPassLevel track) {
    const ArenaSeasonPassItem& content = row.AllItem[size_t(track)];
    List& list = item.Get<List>(fmt::format("list_{}", int(track)));
    list.ReturnAll();
    for (RewardShow reward : content.Reward) {
        UiComponent& cell = list.TakeItem();
        reward.ShowMask = content.State == ArenaSeasonPassState::Received;
        reward.ShowLight = content.State == ArenaSeasonPassState::CanReceive;
        RewardTools::SetRewardLabel(cell, reward, true);
        cell.GetController("state").SetPage(PageOf(content));
        cell.Get("unlockbg").SetVisible(_curLv < row.Lv);
        if (reward.ShowLight) OnClick(cell, &ArenaSeasonPassPresenter::ReceiveReward, row.Lv, track);
    }
}

}   // namespace game
