#pragma once

#include "framework/ui/Window.h"
#include "ui_common/city/ResourcesBar.h"

#include <optional>

namespace game {

class ChessView;

// The main window of auto-chess: the season and the player's points, with buttons for a game, the leaderboards and the
// VIP cards. Open it with ChessManager::CheckAndEnterChess.
class ChessPresenter final : public PresenterOf<ChessView> {
public:
    void Open();
    void OnUpdate(float) override { OnTick(); }
    void RefreshView();

    void OnCloseClick();
    void OnRankBtnClick() { Spawn(_openLife, OpenBoards()); }

private:
    void OnTick();
    static engine::Task<> OpenBoards();

    int64_t _seasonEnd = 0;   // seconds since 1970
};

class ChessView final : public ViewOf<ChessPresenter> {
public:
    using BaseView::HoldTaps;

    void SetUIConfig() override { SetConfig("ChessWin", UILayer::Active, CacheTime::Once); }
    void OnCreated() override;

    void SetView(std::string_view title, std::string_view score);
    void SetVipState(int gamesLeft);
    void SetTimeLeft(int64_t seconds);   // negative: the season is over

private:
    std::optional<ResourcesBar> _resBar;
    std::optional<int64_t> _shownSeconds;
};

}   // namespace game
