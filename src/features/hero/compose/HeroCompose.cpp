/*
 * Matches owned heroes and items against the material costs of hero recipes. A recipe's cost rows
 * are unrolled into a flat list of tags, one per piece, and CanFill decides which candidate fits
 * which tag. CalComposeableList builds the pool, then runs GetMaterials for each hero in it to set
 * the flags that the sort order and HasAutoComposeableHero read. GetSelectableIdxs works on the
 * Tags of the candidates, so UpdateDatasComposeTag has to fill them first. GetHeroReturnResource
 * follows the same recipes backwards, from a hero to what went into him.
 */
#include "features/hero/compose/HeroCompose.h"

#include "data/hero/HeroQuality.h"
#include "data/hero/HeroTool.h"
#include "data/items/SimDataManager.h"
#include "features/hero/HeroRoleManager.h"
#include "features/hero/HeroSystemManager.h"
#include "framework/define/GameConfig.h"
#include "framework/table/Rows.h"
#include "tables/EquipSynthesisCfg.h"
#include "tables/HeroCfg.h"
#include "tables/ItemsCfg.h"

#include <algorithm>
#include <array>

namespace game::HeroCompose {

using namespace HeroStruct;

namespace {

// The first number of a material row: [1, hero id, count] or [2, camp, quality, rarity, count].
enum MaterialKind { ExactHero = 1, AnyOfKind = 2 };

// The column is a pointer to a member, so one search serves both directions: by MainCostID from
// the main hero, by TargetID from the result. The first matching row wins.
const EquipSynthesisCfg* FindRecipe(int EquipSynthesisCfg::*column, int heroId) {
    for (const EquipSynthesisCfg& recipe : AllRows<EquipSynthesisCfg>())
        if (recipe.Type == SynthesisType::Hero && recipe.*column == heroId) return &recipe;
    return nullptr;
}

// The row [2, 3, 4, 1, 2] becomes a tag with camp 3, quality 4 and rarity 1, and its last number
// is left to CountOf. A row of an unknown kind gives a hero tag with id 0.
HeroMixTag TagOf(const CfgArray<int>& material) {
    if (material[0] == AnyOfKind)
        return {.Type = TagType::ItemOrHero, .Quality = material[2], .CampType = material[1], .Rarity = material[3]};
    return {.Type = TagType::Hero, .HeroCid = material[0] == ExactHero ? material[1] : 0};
}

// The count is the last number in both row shapes, at index 2 or 4. The row must not be empty.
int CountOf(const CfgArray<int>& material) { return material[material.size() - 1]; }

bool IsHero(const HeroMixInfo& candidate) { return candidate.Type == MixType::Hero; }

const ItemsCfg& ItemOf(const HeroMixInfo& candidate) { return GetRow<ItemsCfg>(candidate.ItemsStruct.Id); }

// A tag for an exact hero takes no item. The other kind takes both, but a hero with a QualityLv
// above 0 is refused even if camp, quality and rarity agree. An item carries its camp as the first
// entry of TypePar.
bool CanFill(const HeroMixInfo& candidate, const HeroMixTag& tag) {
    if (tag.Type == TagType::Hero) return IsHero(candidate) && candidate.HeroData->Cid == tag.HeroCid;
    if (IsHero(candidate)) {
        const HeroCfg& hero = *candidate.HeroData->Config();
        return hero.QualityLv <= 0 && hero.Quality == tag.Quality && hero.CampType == tag.CampType &&
               hero.Rarity == tag.Rarity;
    }
    const ItemsCfg& item = ItemOf(candidate);
    return !item.TypePar.empty() && item.TypePar[0] == tag.CampType && item.Quality == tag.Quality &&
           item.Rarity == tag.Rarity;
}

// Higher ranks come first.
std::array<int, 8> RankOf(const HeroMixInfo& candidate, ESortType sortType) {
    // The leading 0 puts items behind all heroes, which lead with 1. The rest of the array is
    // zero, so items of equal quality tie.
    if (!IsHero(candidate)) return {0, ItemOf(candidate).Quality};
    const HeroCfg& row = *candidate.HeroData->Config();
    const int level = candidate.HeroData->Lv;
    // Arrays compare from left to right, so heroes with all their materials come before the others
    // under either sort type. The camp is negated to put lower camps first in a descending order.
    if (sortType == ESortType::Quality)
        return {1, candidate.HasMaterial, row.Quality, row.QualityLv, row.Rarity, level, -row.CampType, row.ID};
    return {1, candidate.HasMaterial, level, row.Rarity, row.Quality, row.QualityLv, -row.CampType, row.ID};
}

HeroProp PropOf(const CfgArray<int>& material) {
    if (material[0] == ExactHero)
        return {.Type = MixType::Hero, .Hero = FindRow<HeroCfg>(material[1]), .Num = CountOf(material)};
    return {.Type = MixType::Item,
            .Items = SimDataManager::Ins().GetItemsByTypeAndTypeParAndQuality(GameConfig::ResourceType::HeroCompose,
                                                                              material[1], material[2]),
            .Num = CountOf(material)};
}

// Two props are the same if both their hero and their item list agree. Adding 2 and then 3 of one
// hero leaves a single entry with Num 5.
void AddProp(std::vector<HeroProp>& props, const HeroProp& prop) {
    const auto same = std::ranges::find_if(
        props, [&](const HeroProp& other) { return other.Hero == prop.Hero && other.Items == prop.Items; });
    if (same == props.end())
        props.push_back(prop);
    else
        same->Num += prop.Num;
}

}   // namespace

Recipe GetHeroComposeTags(int mainHeroId) {
    const EquipSynthesisCfg* row = FindRecipe(&EquipSynthesisCfg::MainCostID, mainHeroId);
    if (!row) return {};
    Recipe recipe{.Target = FindRow<HeroCfg>(row->TargetID)};
    // Rows with counts 2 and 1 give three tags, the first two alike. That makes Tags.size() the
    // number of pieces needed, which the callers compare with what they have. A count must not be
    // negative, as the cast would make it huge.
    for (const auto& material : row->CostID)
        recipe.Tags.insert(recipe.Tags.end(), size_t(CountOf(material)), TagOf(material));
    return recipe;
}

const EquipSynthesisCfg* FindHeroDisintegration(int heroId) { return FindRecipe(&EquipSynthesisCfg::TargetID, heroId); }

Candidates UpdateDatasComposeTag(Candidates candidates, const Tags& tags) {
    for (HeroMixInfo& candidate : candidates) {
        // Each candidate starts from the full list, so tags from an earlier call are dropped. One
        // that fits nothing stays in the list with no tags.
        candidate.Tags = tags;
        std::erase_if(candidate.Tags, [&](const HeroMixTag& tag) { return !CanFill(candidate, tag); });
    }
    return candidates;
}

Candidates GetMaterials(const Candidates& candidates, const HeroData& mainHero, bool removeDress) {
    const Tags tags = GetHeroComposeTags(mainHero.Cid).Tags;
    Candidates pool = UpdateDatasComposeTag(candidates, tags), picked;
    // The main hero can fit a tag of his own recipe, so he is taken out by uid. With removeDress,
    // deployed heroes are spared too.
    std::erase_if(pool, [&](const HeroMixInfo& candidate) {
        return IsHero(candidate) &&
               (candidate.HeroData->Uid == mainHero.Uid || (removeDress && candidate.HeroData->GetDressedIndex() >= 0));
    });
    // The first fit in pool order takes the tag and leaves the pool, so no candidate is used
    // twice. A tag without a fit is skipped; the caller notices because the result is shorter than
    // the tag list.
    for (auto tag = tags.rbegin(); tag != tags.rend(); ++tag) {
        const auto found = std::ranges::find_if(pool, [&](const HeroMixInfo& each) { return CanFill(each, *tag); });
        if (found == pool.end()) continue;
        picked.push_back(std::move(*found));
        pool.erase(found);
    }
    return picked;
}

Candidates CalComposeableList(ESortType sortType) {
    Candidates candidates;
    // The Id is the position at creation and stays with the candidate after sorting. The returned
    // reference holds until the next add, which may move the vector's contents, so it is used at
    // once.
    const auto add = [&](MixType type) -> HeroMixInfo& {
        HeroMixInfo& candidate = candidates.emplace_back();
        candidate.Id = int(candidates.size()) - 1;
        candidate.Type = type;
        return candidate;
    };
    for (const auto& hero : HeroSystemManager::Ins().GetAllUnlockedHeros())
        if (FindRecipe(&EquipSynthesisCfg::MainCostID, hero->Cid)) add(MixType::Hero).HeroData = hero;
    for (const ItemsStruct& item : SimDataManager::Ins().GetSingleItemByType(GameConfig::ResourceType::HeroCompose))
        add(MixType::Item).ItemsStruct = item;

    // This needs a second pass, because GetMaterials must see the complete pool, items included.
    for (HeroMixInfo& candidate : candidates) {
        if (!IsHero(candidate)) continue;
        const size_t needed = GetHeroComposeTags(candidate.HeroData->Cid).Tags.size();
        // Without the test for needed, a recipe with no cost would pass as 0 == 0. Deployed heroes
        // count as material here.
        candidate.HasMaterial = needed > 0 && GetMaterials(candidates, *candidate.HeroData, false).size() == needed;
        candidate.IsRed = candidate.HasMaterial;
    }
    SortHeroByComposeble(candidates, sortType);
    return candidates;
}

// The sort is stable, so candidates with equal ranks keep their order.
void SortHeroByComposeble(Candidates& candidates, ESortType sortType) {
    std::ranges::stable_sort(candidates, std::greater(),
                             [sortType](const HeroMixInfo& candidate) { return RankOf(candidate, sortType); });
}

bool HasAutoComposeableHero(const Candidates& candidates) {
    return std::ranges::any_of(candidates, [](const HeroMixInfo& candidate) {
        return IsHero(candidate) && candidate.IsRed && candidate.HeroData->Quality() <= HeroQuality::Rare;
    });
}

Candidates ClearAllData(Candidates candidates) {
    std::erase_if(candidates, [](const HeroMixInfo& candidate) {
        return IsHero(candidate) ? !HeroSystemManager::Ins().GetHero(candidate.HeroData->Uid)
                                 : SimDataManager::Ins().GetResItemNum(candidate.ItemsStruct.Id) == 0;
    });
    return candidates;
}

// The selected candidates are served in the order of selectedIds, and each closes one copy of the
// first of its tags that is still open. With A, A, B open, a candidate for A leaves A, B. Unknown
// ids are skipped, and openTags is a copy, so the caller's list stays whole.
std::vector<int> GetSelectableIdxs(Candidates& candidates, std::span<const int> selectedIds, Tags openTags) {
    const auto firstOpenTag = [&](const HeroMixInfo& candidate) {
        return std::ranges::find_first_of(candidate.Tags, openTags);
    };
    for (const int id : selectedIds) {
        const auto selected = std::ranges::find(candidates, id, &HeroMixInfo::Id);
        if (selected == candidates.end()) continue;
        const auto tag = firstOpenTag(*selected);
        if (tag == selected->Tags.end()) continue;
        selected->ChooseTags = *tag;
        openTags.erase(std::ranges::find(openTags, *tag));
    }
    std::vector<int> ids;
    for (const HeroMixInfo& candidate : candidates)
        if (firstOpenTag(candidate) != candidate.Tags.end()) ids.push_back(candidate.Id);
    return ids;
}

Result Compose(const HeroData& mainHero, const Candidates& materials) {
    const Recipe recipe = GetHeroComposeTags(mainHero.Cid);
    Result result;
    // The materials are counted, not matched against the tags, so the caller must pass a fitting
    // set, such as the result of GetMaterials.
    if (!recipe.Target || materials.size() < recipe.Tags.size()) return result;
    HeroList heroes;
    std::vector<ItemsStruct> items;
    for (const HeroMixInfo& material : materials) {
        if (!IsHero(material)) {
            items.push_back(material.ItemsStruct);
            continue;
        }
        const HeroData& hero = *heroes.emplace_back(material.HeroData);
        // An index of 0 or more means that the hero is deployed.
        if (hero.GetDressedIndex() >= 0) HeroRoleManager::Ins().UnloadHero(hero.Uid);
        for (const ItemsStruct& item : HeroTool::GetHeroUpgradeResource(hero.Uid)) result.GiveBack.push_back(item);
    }
    result.Hero = MixHero(recipe.Target->ID, mainHero.Uid, heroes, items);
    return result;
}

HeroData* MixHero(int, std::string_view, const HeroList&, const std::vector<ItemsStruct>&) { return nullptr; }

Refund GetHeroReturnResource(std::string_view uid) {
    const auto hero = HeroSystemManager::Ins().GetHero(uid);
    Refund refund{.Base = hero ? hero->Config() : nullptr};
    // Each round goes one recipe back. If C was made from B and B from A, all of one quality, Base
    // ends at A and Props holds the materials of both steps. The quality test comes before
    // AddProp, so a step up from a lower quality adds nothing. Recipes within one quality must not
    // form a circle, or the loop would not end.
    while (refund.Base) {
        const EquipSynthesisCfg* recipe = FindHeroDisintegration(refund.Base->ID);
        const HeroCfg* main = recipe ? FindRow<HeroCfg>(recipe->MainCostID) : nullptr;
        if (!main || main->Quality < hero->Quality()) break;
        for (const auto& material : recipe->CostID) AddProp(refund.Props, PropOf(material));
        refund.Base = main;
    }
    return refund;
}

}   // namespace game::HeroCompose
