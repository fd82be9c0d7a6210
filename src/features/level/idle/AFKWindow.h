#pragma once

#include "framework/ui/Window.h"
#include "ui_common/rewards/DropBag.h"

namespace game {

class AFKView;

// Shows the idle rewards since the last collection, and leads to the patrol.
class AFKPresenter final : public PresenterOf<AFKView> {
public:
    void Open();
    void OnUpdate(float) override;
    void OnClosed() override;

    void OnClickGet();
    void OnClickQuick();

private:
    void Refresh();

    // What the window shows; -1 before the first refresh.
    int _time = -1, _units = -1;
};

class AFKView final : public ViewOf<AFKPresenter> {
public:
    void SetUIConfig() override { SetConfig("AFKWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;

    void SetBaseReward();
    void SetMap();
    void UpdateTime(int seconds);
    void UpdateReward(const RewardMap& rewards);
};

}   // namespace game
