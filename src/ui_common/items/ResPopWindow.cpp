/*
 * Shows an item's details in one of two panels and handles opening, selling and jumping to a
 * source. Open finds the item's row and passes it to the view, which picks the chest panel if the
 * item's bag starts with a chest and the normal panel otherwise. The presenter keeps the row,
 * since the later button clicks carry no item. Opening and selling both end with this window
 * closed and the backpack, if there is one, refreshed.
 */
#include "ui_common/items/ResPopWindow.h"

#include "data/analytics/TAEvents.h"
#include "data/items/SimDataManager.h"
#include "data/player/RankTool.h"
#include "engine/core/Callback.h"
#include "engine/core/Log.h"
#include "engine/core/task/Wait.h"
#include "engine/scene/SceneLoad.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/DropCfg.h"
#include "tables/ItemsCfg.h"
#include "tables/RankBoxCfg.h"
#include "ui_common/items/BackpackWindow.h"
#include "ui_common/items/GoodsTipsWindow.h"
#include "ui_common/items/ResLack.h"
#include "ui_common/rewards/RewardList.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/rewards/ShowReward.h"
#include "ui_common/tools/SimTools.h"
#include "ui_common/tools/UiPlaces.h"

#include <fmt/format.h>

#include <algorithm>

namespace game {

namespace {

// Heights of the normal panel: the base, the heading over the ways, one way, and the room for the
// open button.
constexpr float plainHeight = 470, headingHeight = 80, wayHeight = 128, buttonHeight = 110;
constexpr float chestHeight = 960, chestButtonHeight = 160;
constexpr std::string_view openBox = TAEvents::NewResChangeReason::BagOpenBox;

// Describes a bag's contents at the player's current rank.
std::string Preview(int bagId) {
    std::string text = Text("Commom_RankItem_Preview") + "<br>";
    for (const RewardShow& reward : RewardTools::GetRewardsByBagIDNew(bagId))
        text += fmt::format("<img src='{}' width='45' height='45'/>{}x{}", reward.Icon, reward.Name, reward.Number);
    return text;
}

}   // namespace

void ResPopPresenter::Open(int itemId, std::optional<bool> isFromBag) {
    _itemCfg = FindRow<ItemsCfg>(itemId);
    // Without a row there is nothing to show, so the window closes before the sound and the view
    // are touched.
    if (!_itemCfg) return Close();
    SoundManager::Ins().PlayEft(SoundNameDefine::ClickTheButton);
    View().RefreshNormalView(*_itemCfg, SimDataManager::Ins().GetResItemNum(itemId), isFromBag.value_or(false));
}

// The jump closes this window, so the task is detached.
void ResPopPresenter::OnClickGo(int type) { Detach(PopUpTools::OnSkipType(type)); }

void ResPopPresenter::OnClickBoxSubmit() {
    // The view hides the open buttons for other types, but the rule is kept here too, because this
    // method is what spends the item.
    if (!_itemCfg || _itemCfg->Type != GameConfig::ResourceType::ChipBox) return;
    // A chip box without parameters is shown in the normal panel and can still have its open
    // button there. Stopping before TrySpend means the player keeps the box.
    if (_itemCfg->TypePar.empty())
        return engine::Log(engine::LogLevel::Error, "检查宝箱", _itemCfg->ID, "的参数TypePar");
    // The box is paid for before its contents are rolled, so a failed spend gives no reward.
    if (!SimDataManager::Ins().TrySpend(_itemCfg->ID, 1, openBox)) return;
    RewardMap rewards;
    DropBag::Of(_itemCfg->TypePar[0]).Roll(rewards);
    SimTools::ShowReward({.RewardDic = rewards}, openBox);
    // The count in the backpack has changed by now. The window may also not be open, hence the
    // test.
    if (auto* backpack = GetWindow<BackpackPresenter>()) backpack->RefreshView();
    Close();
}

void ResPopPresenter::OnClickSell() {
    // The backpack is looked up when the callback runs, not now, so nothing is kept that could be
    // gone by then.
    const engine::Callback<void()> refresh = [] {
        if (auto* backpack = GetWindow<BackpackPresenter>()) backpack->RefreshView();
    };
    // Everything the next window needs is gathered before this one closes.
    const ItemsStruct held{_itemCfg, _itemCfg->ID, SimDataManager::Ins().GetResItemNum(_itemCfg->ID)};
    Close();
    ShowWindow<GoodsTipsPresenter>(held, refresh);
}

void ResPopView::OnCreated() {
    _normalPop = &Part<engine::UiComponent>("NormalAction");
    _chestPop = &Part<engine::UiComponent>("BoxAction");
    CloseOnLateClick("btn_mask");
    // Each panel has its own open button, and both lead to the same handler.
    for (const char* open : {"NormalAction/btn_open", "BoxAction/confirm_btn"})
        OnLateClick(open, &ResPopPresenter::OnClickBoxSubmit);
    OnLateClick("NormalAction/btn_sell", &ResPopPresenter::OnClickSell);
    _normalPop->Get<engine::List>("list").SetRow(
        [this](int index, engine::UiObject& row) { RefreshNormalSkipItem(index, row); });
}

// Picks the panel and the description. The first row of the bag speaks for all its rows: if it
// holds a chest, the chest panel is used; if it is bound to a rank, the text lists the contents at
// the player's rank. Any other bag, an empty one included, shows the item's own text.
void ResPopView::RefreshNormalView(const ItemsCfg& item, int curItemNum, bool isBag) {
    namespace Type = GameConfig::ResourceType;
    const bool isBox = (item.Type == Type::RandomDrop || item.Type == Type::ChipBox) && !item.TypePar.empty();
    if (!isBox) return ShowNormalView(item, curItemNum, isBag, SimTools::GetItemTips(item));
    const auto& rows = DropBag::Of(item.TypePar[0]).Rows();
    if (!rows.empty() && rows[0]->ContentType == DropBag::Chest) return ShowBox(item, rows, isBag);
    const bool dependsOnRank = !rows.empty() && rows[0]->Rank != DropBag::AnyRank;
    ShowNormalView(item, curItemNum, isBag, dependsOnRank ? Preview(item.TypePar[0]) : Text(item.TipsKey));
}

void ResPopView::ShowNormalView(const ItemsCfg& item, int curItemNum, bool isBag, const std::string& des) {
    Content()->GetController("type").SetIndex(0);
    _normalPop->Get("title").SetTitle(Text(item.NameKey));
    _normalPop->Get("title_desc").SetTitle(des);
    // Qualities count from 1 and controller pages from 0, so quality 3 selects page 2.
    _normalPop->GetController("quality").SetIndex(item.Quality - 1);

    auto& cell = _normalPop->Get<engine::UiComponent>("reward");
    cell.Get("loader_icon").SetIcon(PathDF::Common + item.Icon);
    cell.Get("loader_quality").SetIcon(PathDF::Common + SimTools::GetFloorQualityBgIcon(item.Quality));
    // The amount held is shown just for items opened from the backpack; elsewhere the title is
    // cleared, as the cell may still hold an earlier item's number.
    cell.SetTitle(isBag ? std::to_string(curItemNum) : "");

    _normalPop->Get("btn_sell").SetVisible(isBag && item.SalePrice > 0);
    _normalPop->Get("btn_open").SetVisible(isBag && item.Type == GameConfig::ResourceType::ChipBox);

    // The ways lead to windows of the city, and taking one closes all others, the settlement included.
    _obtain.clear();
    if (engine::ActiveScene() != GameConfig::SceneConfig::CombatSceneName)
        _obtain.assign(item.Obtain.begin(), item.Obtain.end());
    // The bool serves as the page number: 0 without ways, 1 with at least one. It has to follow
    // the filling of _obtain, as does the row count below, since the rows read that vector by
    // index.
    _normalPop->GetController("state").SetIndex(!_obtain.empty());
    _normalPop->Get<engine::List>("list").SetCount(int(_obtain.size()));
    const float ways = _obtain.empty() ? 0 : headingHeight + wayHeight * float(_obtain.size());
    // This reads the visibility set above, so the button must be updated before the height is
    // worked out. With two ways and the button the panel gets 470 + 80 + 2 * 128 + 110 = 916.
    const float button = _normalPop->Get("btn_open").IsVisible() ? buttonHeight : 0;
    CommonTools::SetHeightAroundMiddle(*_normalPop, plainHeight + ways + button);
}

void ResPopView::RefreshNormalSkipItem(int index, engine::UiObject& row) {
    const int type = _obtain[size_t(index)];
    auto& way = dynamic_cast<engine::UiComponent&>(row);
    way.Get("title_from").SetTitle(Text(fmt::format("lack_text_{}", type)));
    OnClick(way.Get("btn_go"), &ResPopPresenter::OnClickGo, type);
}

void ResPopView::ShowBox(const ItemsCfg& item, const std::vector<const DropCfg*>& rows, bool isBag) {
    Content()->GetController("type").SetIndex(1);
    const int rank = RankTool::GetRankPre();
    _chestPop->Get("icon").SetIcon(PathDF::Common + item.Icon);
    _chestPop->Get("text_rank_level").SetTitle(Text(fmt::format("R7RankBoxRank{}", rank)));
    _chestPop->Get("text_chest_name").SetTitle(Text(item.NameKey));
    // A random drop that holds a chest can be looked at here, but only a chip box from the
    // backpack can be opened. The panel is then 960 + 160 = 1120 high.
    const bool canOpen = isBag && item.Type == GameConfig::ResourceType::ChipBox;
    _chestPop->Get("confirm_btn").SetVisible(canOpen);
    CommonTools::SetHeightAroundMiddle(*_chestPop, canOpen ? chestHeight + chestButtonHeight : chestHeight);

    // The bag has rows for different ranks, and the first one that matches the player's rank names
    // the chest. If no row matches or the chest is unknown, a default row takes its place, so the
    // texts and the list are still overwritten and keep nothing from an earlier item.
    const auto row = std::ranges::find(rows, rank, &DropCfg::Rank);
    const auto* chest = row != rows.end() ? FindRow<RankBoxCfg>((*row)->ContentId) : nullptr;
    static const RankBoxCfg nothing;
    ShowChips(chest ? *chest : nothing);
}

void ResPopView::ShowChips(const RankBoxCfg& chest) {
    _chestPop->Get("text_coin").SetTitle(std::to_string(chest.NormalReward));
    _chestPop->Get("text_chip").SetTitle(std::to_string(chest.Num));
    auto& list = _chestPop->Get<engine::List>("chip_list");
    RewardList::FillFromChest(list, chest);
    // The count is known only after the list has been filled, so this has to come last.
    _chestPop->Get("n55").SetVisible(list.Count() > 0);
}

}   // namespace game
