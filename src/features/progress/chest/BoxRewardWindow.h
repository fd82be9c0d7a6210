#pragma once

#include "features/progress/chest/OpenedChest.h"
#include "framework/ui/Window.h"

namespace game {

class BoxRewardView;

// Shows a chest bursting open and its chips flying out. It pays nothing: TreasureChestManager has done that already.
class BoxRewardPresenter final : public PresenterOf<BoxRewardView> {
public:
    void Open(const OpenedChest& opened);
};

class BoxRewardView final : public ViewOf<BoxRewardPresenter> {
public:
    static void OfferToGuide();

    void SetUIConfig() override { SetConfig("BoxRewardWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;
    void OnClosed() override;
    void SetRewards(const OpenedChest& opened);
    bool IsAnimFinished() const { return _isAnimFinished; }

private:
    engine::Task<> Reveal(OpenedChest opened);
    engine::Task<> FlyOut(ShopPopItem item, int index, int count);
    void PlayChest(std::string_view animation, bool loop);

    bool _isAnimFinished = false;
};

}   // namespace game
