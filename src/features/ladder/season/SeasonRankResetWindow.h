#pragma once

#include "features/ladder/TrophyFlight.h"
#include "framework/ui/Window.h"

namespace game {

class SeasonRankResetView;

// The last window after a season: it shows how many trophies the player has in the new one. They have been reset
// already.
class SeasonRankResetPresenter final : public PresenterOf<SeasonRankResetView> {
public:
    // `baseCup` is where the season ranks begin.
    void Open(int lastCup, int baseCup, int resetCup);
    void OnLastSeasonClick();
    void OnCloseBtnClick();

private:
    engine::Task<> Reset();

    int _baseCup = 0, _resetCup = 0;
    bool _isOver = false;
};

class SeasonRankResetView final : public ViewOf<SeasonRankResetPresenter> {
public:
    void SetUIConfig() override { SetConfig("SeasonRankResetWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;
    void OnClosed() override { _flight.Clear(); }

    void SetView(int lastCup);
    engine::Task<> ShowResetAnim(int baseCup, int resetCup);

private:
    engine::Task<> FlyCups();

    TrophyFlight _flight;
};

}   // namespace game
