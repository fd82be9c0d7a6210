#include "data/hero/HeroSystemData.h"

#include "data/analytics/Analytics.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/record/DBNameConfig.h"
#include "tables/HeroCfg.h"

namespace game {

HeroSystemData::HeroSystemData() : DataBlock(DBNameConfig::HeroSystemName, 1) {}

HeroData* HeroSystemData::FindByCid(int cid) const {
    for (const auto& [uid, hero] : AllHeros.Get())
        if (hero && hero->Cid == cid) return hero.get();
    return nullptr;
}

HeroList HeroSystemData::ShownHeros() const {
    HeroList shown;
    for (const auto& [uid, hero] : AllHeros.Get())
        if (hero && hero->Config() && hero->Config()->IsShow != 0) shown.push_back(hero);
    return shown;
}

// Changes no data. From this version on every new hero is reported, so the older ones are reported now.
bool HeroSystemData::OnCompatible(const engine::Json&, int) {
    TAParams::HeroGet heroes;
    for (const auto& [uid, hero] : AllHeros.Get())
        if (hero) heroes.hero_list.push_back(hero->Cid);
    Analytics::Track(TAEvents::HeroGet, heroes, false);
    return true;
}

}   // namespace game
