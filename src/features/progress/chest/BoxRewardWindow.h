#pragma once

#include "features/progress/chest/OpenedChest.h"
#include "framework/ui/Window.h"

namespace game {

class BoxRewardView;

// Shows the opening of a chest and the chips that fly out. TreasureChestManager has granted them already.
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
