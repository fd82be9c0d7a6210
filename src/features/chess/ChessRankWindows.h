#pragma once

#include "features/chess/ChessManager.h"
#include "framework/ui/Window.h"

// The leaderboards of auto-chess. They show one reply of the server, in its order.
namespace game {

class ChessRankTagView;
class ChessRankAreaView;
class ChessRankGlobalView;
class ChessRankRewardView;

// The bar that switches between the two boards and closes them.
class ChessRankTagPresenter final : public PresenterOf<ChessRankTagView> {
public:
    void Open(ChessService::RankList boards);
    void OnClosed() override;
    void OnAreaBtnClick();
    void OnGlobalBtnClick();

private:
    ChessService::RankList _boards;
};

class ChessRankTagView final : public ViewOf<ChessRankTagPresenter> {
public:
    void SetUIConfig() override { SetConfig("ChessRankTagWin", UILayer::TagWin, CacheTime::Once); }
    void OnCreated() override;
    void SetTab(EChessRankType board);
};

// The players of the player's own area.
class ChessRankAreaPresenter final : public PresenterOf<ChessRankAreaView> {
public:
    void Open(int64_t ownScore, int ownRank, std::vector<ChessRankItem> players);
    void OnRewardBtnClick();

private:
    int _rank = 0;
};

class ChessRankAreaView final : public ViewOf<ChessRankAreaPresenter> {
public:
    void SetUIConfig() override { SetConfig("ChessRankAreaWin", UILayer::PopWin, CacheTime::Max); }
    void OnCreated() override { OnClick("btn_reward", &ChessRankAreaPresenter::OnRewardBtnClick); }
    void SetArea(int areaId);
    void SetOwnRow(int64_t score, int rank);
    void SetPlayers(std::vector<ChessRankItem> players, int ownRank);
};

// The ranking of the areas, with the best three on the world map.
class ChessRankGlobalPresenter final : public PresenterOf<ChessRankGlobalView> {
public:
    void Open(std::vector<ChessAreaRankItem> areas);
    void OnRewardBtnClick();

private:
    int _rank = 0;   // of the player's area; 0 if it isn't listed
};

class ChessRankGlobalView final : public ViewOf<ChessRankGlobalPresenter> {
public:
    void SetUIConfig() override { SetConfig("ChessRankGlobalWin", UILayer::PopWin, CacheTime::Max); }
    void OnCreated() override { OnClick("btn_reward", &ChessRankGlobalPresenter::OnRewardBtnClick); }
    void SetMap(const std::vector<ChessAreaRankItem>& areas, int ownAreaId);
    void SetAreas(std::vector<ChessAreaRankItem> areas, int ownAreaId);
};

// What each rank of a board gets at the season's end. It only shows the rewards.
class ChessRankRewardPresenter final : public PresenterOf<ChessRankRewardView> {
public:
    void Open(EChessRankType board, int rank);
};

class ChessRankRewardView final : public ViewOf<ChessRankRewardPresenter> {
public:
    void SetUIConfig() override { SetConfig("ChessRankRewardWin", UILayer::TagWin, CacheTime::Once); }
    void OnCreated() override;
    void SetTexts(std::string_view title, std::string_view hint);
    void SetBands(const std::vector<const AutoChessRewardCfg*>& bands, int rank);
};

}   // namespace game
