#pragma once

#include "features/progress/tree/DivineTreeManager.h"
#include "framework/ui/Window.h"

namespace game {

class DivineFruitMixView;

// Shows the fruits that a mix would use up, and mixes them when the player agrees.
class DivineFruitMixPresenter final : public PresenterOf<DivineFruitMixView> {
public:
    void Open(const FruitMix& mix);
    void OnClosed() override;
    void OnSureBtnClick();

private:
    FruitMix _mix;
};

class DivineFruitMixView final : public ViewOf<DivineFruitMixPresenter> {
public:
    void SetUIConfig() override { SetConfig("DivineFruitMixWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;
    void ShowFruits(const FruitCounts& fruits);
};

}   // namespace game
