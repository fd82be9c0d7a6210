#include "features/hero/screen/HeroRacialBondWindow.h"

#include "data/hero/HeroTool.h"
#include "engine/core/collection/StableSort.h"
#include "features/hero/HeroRoleManager.h"
#include "framework/ui/WindowKit.h"
#include "tables/HeroRacialBondCfg.h"

namespace game {

void ShowBonds(engine::List& list, EFilterType camp) {
    std::vector<const HeroRacialBondCfg*> bonds;
    for (const HeroRacialBondCfg& bond : AllRows<HeroRacialBondCfg>())
        if (bond.CampType == int(camp)) bonds.push_back(&bond);
    engine::StableSortBy(bonds, [](const HeroRacialBondCfg* bond) { return bond->SameRaceNum; });
    const HeroRacialBondCfg* active = HeroTool::GetBondsCfg(HeroRoleManager::Ins().GetLineUp(), int(camp));
    list.SetRow([bonds, active](int index, engine::UiObject& item) {
        const HeroRacialBondCfg* bond = bonds[size_t(index)];
        auto& line = static_cast<engine::UiComponent&>(item);
        line.SetTitle(Text(bond->RacialBondDesc));
        line.GetController("select").SetIndex(bond == active);
        auto& badge = line.Get<engine::UiComponent>("btn_bond");
        badge.GetController("camp").SetIndex(bond->CampType - 1);
        badge.GetController("count").SetIndex(bond->SameRaceNum - 1);
    });
    list.SetCount(int(bonds.size()));
}

void HeroRacialBondPresenter::Open(EFilterType camp) { ShowBonds(View().Part<engine::List>("action/list"), camp); }

void HeroRacialBondView::OnCreated() {
    CloseOnClick("btn_mask");
    CloseOnClick("action/btn_close");
}

}   // namespace game
