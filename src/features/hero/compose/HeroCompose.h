#pragma once

#include "data/hero/HeroStruct.h"

#include <span>
#include <string_view>
#include <vector>

namespace game {

struct EquipSynthesisCfg;

// The rules for turning a main hero and materials into another hero, from the "Hero" rows of EquipSynthesis. No window
// uses them, and the last step, MixHero, makes no hero.
namespace HeroCompose {

using Tags = std::vector<HeroStruct::HeroMixTag>;
using Candidates = std::vector<HeroStruct::HeroMixInfo>;

// One tag for each material that is needed. Without a recipe there is no target and no tag.
struct Recipe {
    const HeroCfg* Target = nullptr;
    HeroCompose::Tags Tags = {};
};
Recipe GetHeroComposeTags(int mainHeroId);
// The first recipe that makes this hero, or null.
const EquipSynthesisCfg* FindHeroDisintegration(int heroId);

// Gives each candidate the tags that it can fill.
Candidates UpdateDatasComposeTag(Candidates candidates, const Tags& tags);
// Picks a material for each tag of the main hero, from the last tag to the first, as far as there is one.
Candidates GetMaterials(const Candidates& candidates, const HeroData& mainHero, bool removeDress);
// The owned heroes that a recipe starts from and the owned compose items, sorted.
Candidates CalComposeableList(ESortType sortType);
void SortHeroByComposeble(Candidates& candidates, ESortType sortType);
// Whether a hero of low quality has all his materials.
bool HasAutoComposeableHero(const Candidates& candidates = CalComposeableList(ESortType::Quality));
// Removes the candidates that the player no longer has.
Candidates ClearAllData(Candidates candidates);
// Gives each selected candidate its ChooseTags, and returns the ids of those that could fill a tag that is still open.
std::vector<int> GetSelectableIdxs(Candidates& candidates, std::span<const int> selectedIds, Tags openTags);

struct Result {
    HeroData* Hero = nullptr;
    std::vector<ItemsStruct> GiveBack = {};   // what the levels of the material heroes have cost
};
// If the materials suffice, the heroes among them leave the line-up. It takes no price.
Result Compose(const HeroData& mainHero, const Candidates& materials);
// Returns null and changes nothing.
HeroData* MixHero(int newCid, std::string_view mainUid, const HeroList& heroes, const std::vector<ItemsStruct>& items);

// The first hero of the same quality from which this one was made, and the materials used since then.
struct Refund {
    const HeroCfg* Base = nullptr;
    std::vector<HeroStruct::HeroProp> Props = {};
};
Refund GetHeroReturnResource(std::string_view uid);

}   // namespace HeroCompose

}   // namespace game
