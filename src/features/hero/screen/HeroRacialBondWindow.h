#pragma once

#include "data/hero/HeroData.h"
#include "framework/ui/Window.h"

#include <vector>

namespace game {

class HeroRacialBondView;
struct HeroRacialBondCfg;

// Lists the bonds of one camp, and highlights the one that the line-up reaches.
class HeroRacialBondPresenter final : public PresenterOf<HeroRacialBondView> {
public:
    void Open(EFilterType camp);
};

class HeroRacialBondView final : public ViewOf<HeroRacialBondPresenter> {
public:
    void SetUIConfig() override { SetConfig("HeroRacialBondWin", UILayer::TopWin, CacheTime::Once); }
    void OnCreated() override;
    void RefreshView(const std::vector<const HeroRacialBondCfg*>& bonds, const HeroRacialBondCfg* active);
};

}   // namespace game
