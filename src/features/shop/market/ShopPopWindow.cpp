#include "features/shop/market/ShopPopWindow.h"

#include "data/items/SimDataManager.h"
#include "data/player/RankTool.h"
#include "engine/core/Callback.h"
#include "engine/core/task/Wait.h"
#include "engine/ui/UiTweens.h"
#include "engine/ui/control/Graph.h"
#include "features/progress/tree/DivineTreeManager.h"
#include "features/shop/market/ShopWindow.h"
#include "framework/ui/WindowKit.h"
#include "tables/DropCfg.h"
#include "tables/HeroCfg.h"
#include "tables/ItemsCfg.h"
#include "tables/RankBoxCfg.h"
#include "tables/ShopBoxCfg.h"
#include "tables/ShopGiftPackCfg.h"
#include "tables/ShopResourceCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/rewards/RewardList.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/rewards/SeniorRewardWindow.h"
#include "ui_common/tools/AssetPaths.h"
#include "ui_common/tools/ClassFuncs.h"
#include "ui_common/tools/OfferTexts.h"
#include "ui_common/tools/SimTools.h"
#include "ui_common/tools/UiEffects.h"

#include <fmt/format.h>

namespace game {

using engine::UiComponent;

namespace {

constexpr size_t tenResults = 10;
constexpr double betweenCardsMs = 180;
constexpr float cellScale = 1.25f, cellGrowthSeconds = 0.3f;

std::string IconOf(int itemId) { return PathDF::Common + GetRow<ItemsCfg>(itemId).Icon; }

bool CanPay(const ItemsStruct& cost) { return SimDataManager::Ins().CanAfford({cost}); }

// The chest that the item turns into at the player's rank, or null.
const RankBoxCfg* FindChest(int itemId) {
    for (const DropCfg* drop : DropBag::Of(GetRow<ItemsCfg>(itemId).TypePar[0]).Rows())
        if (drop->Rank == RankTool::GetRankPre()) return FindRow<RankBoxCfg>(drop->ContentId);
    return nullptr;
}

UiComponent& LabelOf(UiComponent& panel, size_t index) {
    return panel.Get<UiComponent>(fmt::format("label{}", index + 1));
}

UiComponent& CellOf(UiComponent& panel, size_t index) {
    return panel.Get<UiComponent>(fmt::format("lab_fruit{}", index + 1));
}

void SetRace(UiComponent& panel, const HeroCfg& hero) {
    panel.Get("race_group").SetVisible(hero.HeroRace > 0);
    if (hero.HeroRace <= 0) return;
    panel.Get("race_icon").SetIcon(PathDF::Common + fmt::format("HeroRace_Icon{}", hero.HeroRace));
    panel.Get("race_name").SetTitle(Text(fmt::format("HeroRace_Name{}", hero.HeroRace)));
}

}   // namespace

void SetGiftPrice(engine::UiComponent& button, engine::UiObject& oldPrice, const ShopGiftPackCfg& gift) {
    const bool isMoney = gift.Price[0] < ShopPurchases::NotForSale;
    if (gift.Price[0] > ShopPurchases::NotForSale)
        SetItemPrice(button, gift.Price[0], gift.Price[1]);
    else
        SetPriceText(button, isMoney ? PayTool::PriceText(gift.Price[1]) : std::to_string(gift.Price[1]));
    oldPrice.SetTitle(isMoney ? fmt::format("${}", gift.OldPrice[0]) : std::to_string(gift.OldPrice[1]));
}

void ShopPopView::OfferToGuide() {
    CommonTools::AddClassFunc("ShopPop", "GetSuperBoxExitGuide", [](BaseView& view, const engine::Args&) {
        return static_cast<engine::UiObject*>(static_cast<ShopPopView&>(view)._openOnce);
    });
    CommonTools::AddClassFunc("ShopPop", "SuperBoxExitClickGuide", [](BaseView& view, const engine::Args&) {
        static_cast<ShopPopView&>(view)._openOnce->SetVisible(false);
        return engine::Value();
    });
}

void ShopPopView::OnCreated() {
    _confirm = &Part<UiComponent>("com_firm");
    _chestPreview = &Part<UiComponent>("com_box_pop");
    _openOnce = &Part<UiComponent>("com_OpenOnce");
    _openTen = &Part<UiComponent>("com_OpenTenth");
    for (UiComponent* panel : {_confirm, _chestPreview})
        for (const char* button : {"btn_mask", "act/btn_close"})
            OnClick(panel->Get(button), [panel] {
                if (!panel->GetTransition("open").IsPlaying()) panel->SetVisible(false);
            });
    for (UiComponent* panel : {_openOnce, _openTen}) {
        OnClick(panel->Get("loader_bg"), [this, panel] { OnClickOpening(*panel); });
        CommonTools::CreatEffect(panel->Get<engine::Graph>("graph_eft"),
                                 CommonTools::EffectPath("City/effect_ui_chouka"), {60, 60, 60});
    }
    CommonTools::CreatEffect(_openOnce->Get<engine::Graph>("starExploreEffect"),
                             CommonTools::EffectPath("City/eff_baoxingxing"), {80, 80, 80});
    CommonTools::CreatEffect(_chestPreview->Get<engine::Graph>("act/effect"),
                             CommonTools::BattleEffectPath("Battle/effect_baoxiang_star"), {100, 100, 100});
}

void ShopPopView::OnClosed() {
    _reveal.Renew();
    for (UiComponent* panel : {_confirm, _chestPreview, _openOnce, _openTen}) panel->SetVisible(false);
}

void ShopPopView::PurchaseConfirm(const RewardShow& goods, const ItemsStruct& cost, engine::Callback<void()> buy) {
    auto& act = _confirm->Get<UiComponent>("act");
    act.SetTitle(goods.Name);
    act.Get("text_amount").SetTitle(fmt::format("x{}", goods.Number));
    RewardShow withoutNumber = goods;
    withoutNumber.Number = 0;
    RewardTools::SetRewardLabel(act.Get<UiComponent>("reward"), withoutNumber, false);
    const auto* item = FindRow<ItemsCfg>(goods.Id);
    act.Get("text_des").SetTitle(item ? SimTools::GetItemTips(*item) : "");
    Ask(*_confirm, cost, std::move(buy));
}

void ShopPopView::ChestClick(const ShopResourceCfg& row, engine::Callback<void()> buy) {
    const RankBoxCfg* chest = FindChest(row.ResourceNum[0]);
    if (!chest) return;
    auto& act = _chestPreview->Get<UiComponent>("act");
    act.SetTitle(Text(row.ResourceName));
    act.SetIcon(PathDF::Common + row.ResourceIcon);
    act.Get("text_rank_level").SetTitle(Text(fmt::format("R7RankBoxRank{}", RankTool::GetRankPre())));
    act.Get("coin/text_num").SetTitle(std::to_string(chest->NormalReward));
    act.Get("chip/text_num").SetTitle(std::to_string(chest->Num));

    auto& qualities = act.Get<engine::List>("chip_list");
    RewardList::FillFromChest(qualities, *chest);
    act.Get("title_contain").SetVisible(qualities.Count() > 0);
    Ask(*_chestPreview, {.Id = row.Price[0], .Num = row.Price[1]}, std::move(buy));
}

void ShopPopView::HideConfirmation() { _confirm->SetVisible(false); }

void ShopPopView::Ask(UiComponent& panel, const ItemsStruct& cost, engine::Callback<void()> buy) {
    auto& button = panel.Get<UiComponent>("act/btn_confirm");
    SetItemPrice(button, cost.Id, cost.Num);
    OnClick(button, [&panel, cost, buy = std::move(buy)] {
        if (!panel.IsVisible() || panel.GetTransition("open").IsPlaying()) return;
        if (!CanPay(cost)) return SimTools::ShowStringTipHud("Tips_item_error_1");
        panel.SetVisible(false);
        buy();
    });
    panel.SetVisible(true);
    panel.GetTransition("open").Play();
}

void ShopPopView::ShowOpening(TreasureBoxType type, std::vector<ShopPopItem> results) {
    if (results.empty()) return;
    BeginOpening(type, results.size());
    if (results.size() == 1)
        Spawn(_reveal, RevealOnce(type, results[0]));
    else
        Spawn(_reveal, RevealTen(std::move(results)));
}

void ShopPopView::ShowRewardOpening(TreasureBoxType type, std::vector<RewardShow> results) {
    if (results.empty()) return;
    BeginOpening(type, results.size());
    Spawn(_reveal, RevealRewards(type, std::move(results)));
}

// Cancels the animation of the previous opening and shows the closed box. A type without its own picture uses that of
// the iron box.
void ShopPopView::BeginOpening(TreasureBoxType type, size_t count) {
    UiComponent& panel = count == 1 ? *_openOnce : *_openTen;
    _reveal.Renew();
    _isAnimFinished = _isHurried = false;
    _dropsIn = count > 1 || !panel.IsVisible();
    panel.SetVisible(true);
    engine::Controller& look = panel.GetController("box");
    look.SetPage(engine::NameOf(look.FindPage(engine::NameOf(type)) >= 0 ? type : TreasureBoxType::Merge_Superior));
    panel.GetController("step").SetPage("closed");
    for (size_t i = 0; count > 1 && i < tenResults; ++i) {
        LabelOf(panel, i).SetScale(0);
        CellOf(panel, i).SetScale(0);
    }

    const ShopBoxCfg* box = ShopData::GetCfgByBoxType(type);
    const bool hasExtra = box && !box->NormalReward.empty();
    engine::UiObject& extra = panel.Get("reward_lab");
    extra.SetIcon(hasExtra ? IconOf(box->NormalReward[0][0]) : "");
    extra.SetTitle(hasExtra ? fmt::format("+{}", box->NormalReward[0][1] * int(count)) : "");
}

// Ends when the lid opens.
engine::Task<> ShopPopView::OpenBox(UiComponent* panel) {
    if (_dropsIn) co_await panel->GetTransition("down").Play();
    if (!_isHurried) co_await panel->GetTransition("shake").Play();
    SoundManager::Ins().PlayEft(SoundNameDefine::OpenBox);
    panel->GetController("step").SetPage("open");
}

// Shows a button for the next box if the player has a key left.
void ShopPopView::OfferAnother(TreasureBoxType type) {
    const ShopBoxCfg* box = ShopData::GetCfgByBoxType(type);
    const int keys = box ? SimDataManager::Ins().GetResItemNum(box->OpenProp) : 0;
    _openOnce->GetController("step").SetPage(keys > 0 ? "again" : "done");
    if (keys < 1) return;
    engine::UiObject& button = _openOnce->Get("btn_again");
    button.SetIcon(IconOf(box->OpenProp));
    button.SetTitle(fmt::format("{}/1", keys));
    OnClick(button, [this, type] { OnClickAgain(type); });
}

engine::Task<> ShopPopView::RevealOnce(TreasureBoxType type, ShopPopItem result) {
    UiComponent& panel = *_openOnce;
    auto& label = panel.Get<UiComponent>("lab_hero");
    const HeroCfg& hero = GetRow<HeroCfg>(result.HeroID);
    panel.GetController("form").SetPage("hero");
    SetChipLabel(label, result);
    SetRace(panel, hero);
    panel.Get("text_title").SetTitle(Text(hero.HeroName));

    co_await OpenBox(&panel);
    co_await panel.GetTransition("open").Play();
    CelebrateChipLabel(label, result);
    OfferAnother(type);
    _isAnimFinished = true;
    if (result.Type == ShopPopType::NewCard) ShowSeniorRewardTool::ShowSeniorReward(result.HeroID);
}

// All rewards appear together.
engine::Task<> ShopPopView::RevealRewards(TreasureBoxType type, std::vector<RewardShow> results) {
    const bool isOne = results.size() == 1;
    UiComponent& panel = isOne ? *_openOnce : *_openTen;
    if (isOne) {
        panel.GetController("form").SetPage("reward");
        panel.Get("race_group").SetVisible(false);
        panel.Get("text_title").SetTitle(results[0].Name);
        RewardTools::SetRewardLabel(panel.Get<UiComponent>("lab_fruit"), results[0], false);
    }

    co_await OpenBox(&panel);
    for (size_t i = 0; !isOne && i < std::min(tenResults, results.size()); ++i) {
        RewardTools::SetRewardLabel(CellOf(panel, i), results[i], false);
        TweenScale(CellOf(panel, i), cellScale, cellGrowthSeconds);
    }
    co_await panel.GetTransition("open").Play();
    if (isOne)
        OfferAnother(type);
    else
        panel.GetController("step").SetPage("done");
    _isAnimFinished = true;
    for (const RewardShow& result : results) ShowSeniorRewardTool::ShowSeniorReward(result.Id);
}

engine::Task<> ShopPopView::RevealTen(std::vector<ShopPopItem> results) {
    UiComponent& panel = *_openTen;
    co_await OpenBox(&panel);
    panel.GetTransition("open").Play();

    for (size_t i = 0; i < std::min(tenResults, results.size()); ++i) {
        if (!_isHurried) co_await engine::DelayReal(betweenCardsMs);
        UiComponent& label = LabelOf(panel, i);
        SetChipLabel(label, results[i]);
        label.SetScale(1);
        CelebrateChipLabel(label, results[i]);
        SoundManager::Ins().PlayEft(SoundNameDefine::ExpAdd);
        if (results[i].Type != ShopPopType::NewCard) continue;
        const engine::Completion<> presented = ShowSeniorRewardTool::ShowSeniorReward(results[i].HeroID);
        co_await presented;
    }
    panel.GetController("step").SetPage("done");
    _isAnimFinished = true;
}

void ShopPopView::OnClickAgain(TreasureBoxType type) {
    auto* shop = GetWindow<ShopPresenter>();
    if (shop && _isAnimFinished) shop->OpenTreasureBox(type, 1);
}

// A tap during the animation shortens it. A tap after its end closes the panel.
void ShopPopView::OnClickOpening(UiComponent& panel) {
    DivineTreeManager::Ins().RefreshReddot();   // the box may have held fruits
    if (_isAnimFinished) {
        SoundManager::Ins().PlayEft(SoundNameDefine::ClickOnOpenSpace);
        return panel.SetVisible(false);
    }
    _isHurried = true;
    if (engine::Transition& open = panel.GetTransition("open"); open.IsPlaying()) open.Stop(true, true);
}

}   // namespace game
