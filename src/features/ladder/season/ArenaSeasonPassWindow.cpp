#include "features/ladder/season/ArenaSeasonPassWindow.h"

#include "data/analytics/TAEvents.h"
#include "data/items/SimDataManager.h"
#include "engine/ui/control/ProgressBar.h"
#include "features/ladder/SeasonManager.h"
#include "features/ladder/season/ArenaSeasonPassManager.h"
#include "framework/define/GameConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/ArenaSeasonCfg.h"
#include "tables/ArenaSeasonPassCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/rewards/PopUpTools.h"
#include "ui_common/rewards/ShowReward.h"
#include "ui_common/tools/CommonTools.h"
#include "ui_common/tools/OfferTexts.h"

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

}   // namespace

void ArenaSeasonPassPresenter::Open() {
    if (!Pass().CheckSeasonOpen()) return Close();
    SeasonManager& seasons = SeasonManager::Ins();
    seasons.RefreshSeasonCfg();
    _seasonEnd = seasons.CurrentEndTimestamp;
    _shownSecond = 0;
    const ArenaSeasonCfg& season = *seasons.CurrentSeasonCfg;
    View().SetSeason(Text(season.NameKey), season.ExpLimit, ArenaSeasonPassTools::GetIconRole());
    View().RefreshBuyViewShow(false);
    RefreshView();
    View().ScrollToFocus();
    _openLife.Keep(ZaveDedi::EventMgr().Add(EventConfig::OnResourceChange, [this] { OnResourceChange(); }));
}

void ArenaSeasonPassPresenter::OnUpdate(float) {
    const int64_t now = CommonTools::GetUtcTimeStamp();
    if (!GetIsLoadDone() || std::exchange(_shownSecond, now) == now) return;
    if (now >= _seasonEnd) {
        PayTool::CallOff();
        return Close();
    }
    View().RefreshTime(TimeLeftText(_seasonEnd - now));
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
    if (!Pass().CanBuyLv(type)) return;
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

void ArenaSeasonPassPresenter::RefreshView() {
    const ArenaSeasonPassTools::Levels* levels = ArenaSeasonPassTools::GetCurSeasonCfgs();
    if (!levels) return;
    std::vector<SeasonPassStruct> rows;
    for (const auto& [level, row] : *levels)
        rows.push_back({level, {Pass().GetItem(*row, SeasonPassFree), Pass().GetItem(*row, SeasonPassBase)}});
    View().RefreshView(std::move(rows), Pass().GetProgress(), Pass().CheckSeasonBuy(SeasonPassBase),
                       Pass().CanBuyLv(ArenaSeasonPassBuyLv::Level1));
    OnResourceChange();
}

void ArenaSeasonPassPresenter::OnResourceChange() { View().RefreshBuyLv(Pass().GetMoneyBuyLvRemainTimes()); }

void ArenaSeasonPassPresenter::OnBought() {
    RefreshView();
    View().RefreshBuyViewShow(false);
    View().ScrollToFocus();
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
    for (const LevelOffer& offer : diamondOffers) OnClick(offer.Button, &ArenaSeasonPassPresenter::BuyLv, offer.Kind);
    Part<List>("list").SetRow(
        [this](int index, engine::UiObject& item) { RefreshItem(index, static_cast<UiComponent&>(item)); });
}

void ArenaSeasonPassView::SetSeason(std::string_view name, int dailyExp, std::string_view picture) {
    Part("text_season").SetTitle(name);
    Part("text_des").SetTitle(Text("ArenaMain_19", dailyExp));
    Part("icon_role").SetIcon(PathDF::ArenaSeasonPass + picture);
}

void ArenaSeasonPassView::RefreshView(std::vector<SeasonPassStruct> rows, CityProgress progress, bool isBought,
                                      bool canBuyLv) {
    _data = std::move(rows);
    _curLv = progress.Level;
    Part("btn_second").SetVisible(!isBought);
    Part("btn_buyLv").SetVisible(isBought && canBuyLv);
    Part("text_complete").SetVisible(isBought && !canBuyLv);
    Part("loader_unbought").SetVisible(!isBought);
    PassRows::FillExp(Part<engine::ProgressBar>("probar"), progress.Level, progress.Value, progress.Max);
    Part<List>("list").SetCount(int(_data.size()));
}

void ArenaSeasonPassView::RefreshBuyLv(int moneyBuyRemains) {
    for (const LevelOffer& offer : diamondOffers) {
        auto& button = Part<UiComponent>(offer.Button);
        SetItemPrice(button, GameConfig::ItemId::Diamond, ArenaSeasonPassTools::GetBuyLvNeedDiamond(offer.Kind));
        button.SetEnabled(Pass().CanBuyLv(offer.Kind));
    }
    auto& panel = Part<UiComponent>("BuyLvMain/ActMain");
    panel.Get("buy_10_money").SetEnabled(Pass().CanBuyLv(ArenaSeasonPassBuyLv::Level4));
    panel.GetController("moneyShow").SetIndex(moneyBuyRemains > 0);
    panel.Get("buy_10_money_left_time")
        .SetTitle(Text("Common_LeftTime") + std::to_string(std::max(moneyBuyRemains, 0)));
}

void ArenaSeasonPassView::RefreshBuyViewShow(bool isShown) {
    auto& panel = Part<UiComponent>("BuyLvMain");
    panel.SetVisible(isShown);
    if (isShown) panel.GetTransition("Open").Play();
}

// The row before the focused one stays visible.
void ArenaSeasonPassView::ScrollToFocus() {
    Part<List>("list").ScrollTo(std::max(PassRows::GetFocusIndex(_data, _curLv) - 1, 0), false, true);
}

void ArenaSeasonPassView::RefreshItem(int index, UiComponent& row) {
    PassRows::FillLevel(row, _data, index, _curLv);
    PassRows::FillTracks(row, _data[size_t(index)], [this](const SeasonPassItem& item, int rewardId) {
        if (item.CanReceive())
            Presenter().ReceiveReward(item.Lv, ArenaSeasonPassLevel(item.Track));
        else
            PopUpTools::ShowPopUp(rewardId, false);
    });
}

}   // namespace game
