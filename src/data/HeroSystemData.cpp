#include "data/HeroSystemData.h"

#include "data/Analytics.h"
#include "engine/core/Record.h"

namespace game {
namespace {

struct HeroGet {
    std::vector<int> hero_list;
};
RECORD(HeroGet, hero_list)

}   // namespace

// The data stays as it is. From this version on every new hero is reported, so these are made up for.
bool HeroSystemData::OnCompatible(const engine::Json&, int) {
    HeroGet heroes;
    for (const auto& [uid, hero] : AllHeros.Get())
        if (hero) heroes.hero_list.push_back(hero->Cid);
    Analytics::Track("hero_get", heroes, false);
    return true;
}

}   // namespace game
