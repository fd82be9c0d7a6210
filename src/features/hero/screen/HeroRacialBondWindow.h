#pragma once

#include "data/hero/HeroData.h"
#include "framework/ui/Window.h"

namespace engine {
class List;
}

namespace game {

class HeroRacialBondView;

// Fills a list of HeroV2Win/BondRow with the bonds of one camp, and highlights the one that the line-up reaches.
void ShowBonds(engine::List& list, EFilterType camp);

class HeroRacialBondPresenter final : public PresenterOf<HeroRacialBondView> {
public:
    void Open(EFilterType camp);
};

class HeroRacialBondView final : public ViewOf<HeroRacialBondPresenter> {
public:
    void SetUIConfig() override { SetConfig("HeroRacialBondWin", UILayer::TopWin, CacheTime::Once); }
    void OnCreated() override;
};

}   // namespace game
