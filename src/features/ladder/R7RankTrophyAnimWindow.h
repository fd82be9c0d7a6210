#pragma once

#include "engine/core/Callback.h"
#include "features/ladder/TrophyFlight.h"
#include "framework/ui/Window.h"

namespace game {

class R7RankTrophyAnimView;

// Moves the last battle's pending trophies (PlayerDB::CupAddNum) into the player's count, with an animation. Each step
// changes both numbers together, so if the animation is interrupted, the next one goes on with the rest.
class R7RankTrophyAnimPresenter final : public PresenterOf<R7RankTrophyAnimView> {
public:
    void Open();

private:
    engine::Task<> Gain(int cups);
    engine::Task<> Lose(int cups);
};

class R7RankTrophyAnimView final : public ViewOf<R7RankTrophyAnimPresenter> {
public:
    void SetUIConfig() override { SetConfig("R7RankTrophyAnimWin", UILayer::LoadingWin, CacheTime::Max); }
    void OnClosed() override { _flight.Clear(); }

    void SetMaskShow(bool isShown);
    void Announce(int change);
    // Shows `count` trophies that burst out and fly into the rank bar, and calls `onLanded` at each landing. Ends after
    // the last one.
    engine::Task<> PlayAnim(int count, engine::Callback<void(int landedBefore)> onLanded);

private:
    TrophyFlight _flight;
};

}   // namespace game
