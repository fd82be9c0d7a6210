/*
 * Fills two pop-ups of the arena: the list of season rewards and the result of a finished season.
 * Each presenter reads the tables and PvPManager, then hands plain values to its view, which only
 * draws them. Neither grants anything: the settlement has already been paid when its window opens.
 */
#include "features/pvp/PvPSeasonWindows.h"

#include "features/pvp/PvPManager.h"
#include "framework/ui/WindowKit.h"
#include "tables/PvPRankCfg.h"
#include "tables/PvPSeasonCfg.h"
#include "ui_common/rewards/RewardList.h"
#include "ui_common/rewards/RewardTools.h"

#include <algorithm>

namespace game {

using engine::List;
using engine::UiComponent;

void PvPSeasonRewardPresenter::Open() {
    std::vector<PvPSeasonRewardView::Rank> ranks;
    for (const PvPRankCfg& rank : AllRows<PvPRankCfg>())
        ranks.push_back({rank.ID, RewardTools::GetRewardsByBagIDNew(rank.SeasonReward)});
    // The table runs from the lowest rank up, and the list shows the highest first.
    std::ranges::reverse(ranks);
    View().SetView(std::move(ranks), PvPManager::Ins().GetOutsidersData().Rank);
}

void PvPSeasonRewardView::OnCreated() {
    CloseOnClick("act_main/btn_sure");
    CloseOnClick("act_main/btn_close");
    Part<List>("act_main/rank_list").SetRow([this](int index, engine::UiObject& item) {
        RankItemRenderer(_ranks[size_t(index)], static_cast<UiComponent&>(item));
    });
}

void PvPSeasonRewardView::SetView(std::vector<Rank> ranks, int ownLevel) {
    // The row renderer reads both fields, so they must be set before SetCount creates rows from
    // them.
    _ranks = std::move(ranks);
    _rankLevel = ownLevel;
    List& list = Part<List>("act_main/rank_list");
    list.SetCount(int(_ranks.size()));
    const auto own = std::ranges::find(_ranks, ownLevel, &Rank::Level);
    // Scrolls to the player's own rank. Without a match, as with level 0 for an empty table, the
    // list stays where it is.
    if (own != _ranks.end()) list.ScrollTo(int(own - _ranks.begin()));
}

void PvPSeasonRewardView::RankItemRenderer(const Rank& rank, UiComponent& item) {
    item.GetController("isSelf").SetIndex(rank.Level == _rankLevel);
    item.Get("level").SetIcon(PvPManager::GetPvPRankLevelIcon(rank.Level));
    item.Get("text_name").SetTitle(PvPManager::GetPvPRankLevelLanguage(rank.Level));
    RewardList::Fill(item.Get<List>("rewardList_text"), rank.Rewards);
}

void PvPSeasonSettlementPresenter::Open(int seasonId, int trophies) {
    const PvPSeasonCfg* season = FindRow<PvPSeasonCfg>(seasonId);
    const PvPRankCfg* rank = PvPManager::FindRankCfgByTrophies(trophies);
    // A season missing from the table falls back to the arena's own name. The rank is null only if
    // the rank table is empty, and the view then gets isJoin as false.
    View().RefreshView(Text(season ? season->NameKey : "PVPFunctionName"), rank != nullptr, rank ? rank->ID : 0);
    SoundManager::Ins().Play("SeasonEnd");
}

void PvPSeasonSettlementView::RefreshView(std::string_view seasonName, bool isJoin, int rankLevel) {
    auto& panel = Part<UiComponent>("action");
    panel.SetTitle(seasonName);
    panel.GetController("is_join").SetIndex(isJoin);
    // Without a rank there is no row to look up, so the icon and name must not be requested.
    if (!isJoin) return;
    panel.Get("rank_level_icon").SetIcon(PvPManager::GetPvPRankLevelIcon(rankLevel));
    panel.Get("rank_level").SetTitle(PvPManager::GetPvPRankLevelLanguage(rankLevel));
}

}   // namespace game
