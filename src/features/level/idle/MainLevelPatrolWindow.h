#pragma once

#include "framework/ui/Window.h"
#include "ui_common/rewards/DropBag.h"

namespace game {

class MainLevelPatrolView;

// What the patrol window shows.
struct PatrolOffer {
    int PriceItem = 0, Price = 0;
    bool HasAd = false;
    bool HasCard = false;                // the diamond month card lifts the daily limit
    int TimesLeft = 0, DailyTimes = 0;   // of patrols paid with tickets
    bool IsUsedUp = false;
    RewardMap Preview;
};

// A patrol gives one roll of the level's patrol bag at once. It costs a patrol pass or, a few times a day, tickets;
// once a day it can be had for a video.
class MainLevelPatrolPresenter final : public PresenterOf<MainLevelPatrolView> {
public:
    void Open();
    void OnClosed() override;
    void SetView();

    void OnConfirmClick();
    void OnAdClick();
    void OnCardClick();

private:
    bool TakesTaps() const;
    bool PayWithTickets();
};

class MainLevelPatrolView final : public ViewOf<MainLevelPatrolPresenter> {
public:
    void SetUIConfig() override { SetConfig("MainLevelPatrol", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;

    void SetView(const PatrolOffer& offer);
};

}   // namespace game
