#pragma once

#include "framework/ui/Window.h"

namespace game {

class TreasureChestDetailView;
struct RankBoxCfg;
struct TreasureChest;

// Warning: the chest waits while another one counts down.
enum class ETreasureChestDetailState { Normal, Countdown, Warning };

// One chest of the bar: what it holds, and the buttons that unlock it or shorten its countdown.
class TreasureChestDetailPresenter final : public PresenterOf<TreasureChestDetailView> {
public:
    void Open(int slot);
    void OnClosed() override;
    void RefreshView();   // closes the window once the chest is open

    void OnUnlockBtnClick();
    void OnDiamondBtnClick();
    void OnAdBtnClick();
    void OnVipBtnClick();
    void OnQueueBtnClick();

private:
    const TreasureChest* LockedChest() const;   // null once it is open or gone

    int _slot = 0;
};

class TreasureChestDetailView final : public ViewOf<TreasureChestDetailPresenter> {
public:
    static void OfferToGuide();

    void SetUIConfig() override { SetConfig("TreasureChestDetailWin", UILayer::PopWin, CacheTime::Max); }
    void OnCreated() override;
    void ShowContents(const RankBoxCfg& chest, int slot);
    void ShowState(ETreasureChestDetailState state, bool hasCard, bool isQueued);
    void ShowTime(const RankBoxCfg& chest, int remainingSeconds);

private:
    engine::UiComponent* _pop = nullptr;
};

}   // namespace game
