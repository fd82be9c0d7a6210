/*
 * Declares the arena's reward list and settlement pop-ups as presenter and view pairs, in which
 * the presenter gathers the data and the view keeps or shows it.
 */
#pragma once

#include "framework/ui/Window.h"
#include "ui_common/rewards/RewardShow.h"

#include <vector>

namespace game {

class PvPSeasonRewardView;
class PvPSeasonSettlementView;

// Lists the season reward of every arena rank, the highest first.
class PvPSeasonRewardPresenter final : public PresenterOf<PvPSeasonRewardView> {
public:
    void Open();
};

class PvPSeasonRewardView final : public ViewOf<PvPSeasonRewardPresenter> {
public:
    // One row of the list, with rewards already converted for display, so that drawing a row needs
    // no bag lookup.
    struct Rank {
        int Level = 0;
        std::vector<RewardShow> Rewards;
    };

    void SetUIConfig() override { SetConfig("PvPSeasonRewardWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;
    void SetView(std::vector<Rank> ranks, int ownLevel);

private:
    void RankItemRenderer(const Rank& rank, engine::UiComponent& item);

    std::vector<Rank> _ranks;
    // The player's own rank, compared with each row to set its isSelf state.
    int _rankLevel = 0;
};

// Shows the rank in which the player's last arena season ended.
class PvPSeasonSettlementPresenter final : public PresenterOf<PvPSeasonSettlementView> {
public:
    // Takes the trophies from before the season reset, since the rank is worked out from them
    // again.
    void Open(int seasonId, int trophies);
};

class PvPSeasonSettlementView final : public ViewOf<PvPSeasonSettlementPresenter> {
public:
    void SetUIConfig() override { SetConfig("PvPSeasonSettlementWin", UILayer::PopWin, CacheTime::Max); }
    void OnCreated() override { CloseOnClick("btn_mask"); }
    void RefreshView(std::string_view seasonName, bool isJoin, int rankLevel);
};

}   // namespace game
