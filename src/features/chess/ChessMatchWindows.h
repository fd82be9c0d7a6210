#pragma once

#include "framework/ui/Window.h"
#include "net/CombatMatchService.h"

#include <vector>

// The windows between the chess window and a game: the search for a lobby, and the lobby's loading screen.
namespace game {

class ChessMatchView;
class ChessLoadingView;
struct HatchMonsterTypeCfg;

// Asks the server for opponents until it gets an answer, for at least a few seconds. Closing it ends the search and
// discards the result.
class ChessMatchPresenter final : public PresenterOf<ChessMatchView> {
public:
    void Open();
    void OnClosed() override;

private:
    engine::Task<> RequestMatchData();

    bool _isDeparting = false;
};

class ChessMatchView final : public ViewOf<ChessMatchPresenter> {
public:
    void SetUIConfig() override { SetConfig("ChessMatchWin", UILayer::Active, CacheTime::Once); }
    void OnCreated() override { CloseOnClick("btn_cancel"); }
    void SetSearching();
    void SetMatchSuccess();
};

// Lists the player and his opponents, each with a loading bar, and starts the battle when all bars are full. The battle
// takes its opponents from MatchDataManager.
class ChessLoadingPresenter final : public PresenterOf<ChessLoadingView> {
public:
    void Open(std::vector<OpponentMatchData> opponents);

private:
    engine::Task<> LoadAndStart(int participants);
    engine::Task<> FillBar(int row);
};

class ChessLoadingView final : public ViewOf<ChessLoadingPresenter> {
public:
    void SetUIConfig() override { SetConfig("ChessLoadingWin", UILayer::Active, CacheTime::Once); }

    void SetView(const std::vector<OpponentMatchData>& participants);
    void SetSpawnInfo(const HatchMonsterTypeCfg& type);
    engine::Completion<> MoveBar(int row, int percent, float seconds);
    void SetReady(int row);

private:
    engine::UiComponent& Row(int index) const;
};

}   // namespace game
