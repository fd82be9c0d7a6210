/*
 * Gathers a hero's bonuses as entries of attribute, flag and value and writes them into an
 * AttributeComponent. CollectSkillListIds goes through the line-up for its perk rows,
 * GetHeroEntries joins the sources for one hero, and Recompute or AddAttr2Component applies the
 * list. Flat amounts have to go in before percentages, because percentages are taken from the base
 * values, which are renewed in between.
 */
#include "battle/entity/attribute/PeripheryAttrTool.h"

#include "battle/entity/attribute/AttributeComponent.h"
#include "data/blocks/TechnologyData.h"
#include "data/hero/HeroSystemData.h"
#include "data/hero/HeroTool.h"
#include "data/save/LocalDataManager.h"
#include "framework/table/Rows.h"
#include "tables/HeroCfg.h"
#include "tables/HeroRacialBondCfg.h"
#include "tables/SkillListCfg.h"

namespace game::battle::PeripheryAttrTool {
namespace {

constexpr int flat = int(AttrParamFlag::Value);

KFValue EntryOf(const CfgArray<int>& row) { return {row[0], row[1], float(row[2])}; }

void Append(Entries& entries, const Entries& more) { entries.insert(entries.end(), more.begin(), more.end()); }

// SkillEffectType is [effect kind, target kind, target]. Target kinds 1 and 2 are camps; any other names one hero.
bool RaisesAttributesOf(const SkillListCfg& row, const HeroData& hero) {
    constexpr int attributeEffect = 1;
    const CfgArray<int>& effect = row.SkillEffectType;
    if (effect.size() < 2 || effect[0] != attributeEffect) return false;
    // A camp target reaches every hero of that camp and needs no third number; for other target
    // kinds the third number has to be the hero's Cid.
    if (effect[1] == HeroCamp::Pirate || effect[1] == HeroCamp::SeaMonster) return effect[1] == hero.CampType();
    return effect.size() > 2 && effect[2] == hero.Cid;
}

void AddSums(AttributeComponent& component, const Entries& entries, AttrParamFlag flag) {
    // Each attribute is written once per flag, with its sum. SetValue multiplies the whole value
    // by the increase rate at each write, so adding entry by entry would apply that rate several
    // times.
    engine::OrderedMap<int, float> sums;
    for (const KFValue& entry : entries)
        if (entry.flag == int(flag)) sums[entry.key] += entry.value;
    for (const auto& [id, sum] : sums) component.AddValue(AttrType(id), flag, sum);
}

}   // namespace

std::vector<int> CollectSkillListIds(const HeroList& lineUp) {
    std::vector<int> ids;
    for (const auto& hero : lineUp) {
        if (!hero->Config() || hero->IsOfCamp(EFilterType::Captain)) continue;
        // A perk is a level and a SkillList id: with {10, 501} and {20, 502}, a hero of level 15
        // brings only 501.
        for (const CfgArray<int>& perk : hero->Config()->SkilledText)
            if (hero->Lv >= perk[0]) ids.push_back(perk[1]);
    }
    return ids;
}

Entries GetHeroLvAttr(const HeroData& hero, int lv) {
    Entries entries;
    if (const HeroCfg* row = hero.Config())
        for (const auto& [id, value] : HeroTool::GetAttributeAfterCalLv(*row, lv))
            entries.push_back({id, flat, float(value)});
    return entries;
}

Entries GetSkillListAttr(const HeroData& hero, std::span<const int> skillListIds) {
    Entries entries;
    for (const int id : skillListIds) {
        const auto* row = FindRow<SkillListCfg>(id);
        if (!row || !RaisesAttributesOf(*row, hero)) continue;
        for (const CfgArray<int>& bonus : row->AttributePara) entries.push_back(EntryOf(bonus));
    }
    return entries;
}

Entries GetBondsAttr(const HeroList& lineUp, const HeroData& hero) {
    const HeroRacialBondCfg* bond = HeroTool::GetBondsCfg(lineUp, hero.CampType());
    return bond ? Entries{EntryOf(bond->RacialBondAttr)} : Entries();
}

Entries GetHeroGlobalAttr(const HeroData& hero, const HeroList& collection) {
    const HeroTool::CollectionBonus bonus = HeroTool::CalGlobalAttrSum(hero.CampType(), collection);
    if (bonus.AttributeId == 0) return {};
    return {{bonus.AttributeId, bonus.Flag, float(bonus.Value)}};
}

Entries GetHeroTechAttr() {
    Entries entries;
    for (const auto& [size, tech] : GetData<TechnologyData>().HeroSizeValues.Get())
        for (const std::vector<int>& bonus : tech.AttrValues)
            if (bonus.size() >= 2) entries.push_back({bonus[0], flat, float(bonus[1])});
    return entries;
}

Entries GetHeroEntries(const HeroData& hero, int lv, std::span<const int> skillListIds, const HeroList& lineUp,
                       CombatType type) {
    Entries entries = GetHeroLvAttr(hero, lv);
    Append(entries, GetSkillListAttr(hero, skillListIds));
    if (type != CombatType::Main) return entries;
    Append(entries, GetBondsAttr(lineUp, hero));
    Append(entries, GetHeroGlobalAttr(hero, GetData<HeroSystemData>().ShownHeros()));
    return entries;
}

void AddAttr2Component(AttributeComponent& component, const Entries& entries) {
    AddSums(component, entries, AttrParamFlag::Value);
    // With a default of 0, flat entries of 100 and 50 and a percentage of 2000, the base becomes
    // 150 here and the percentage then adds 30, which makes 180. Without this step the percentage
    // would be taken from the default.
    component.UpdateAllCur2BaseAttr();
    AddSums(component, entries, AttrParamFlag::Percent);
}

void Recompute(AttributeComponent& component, const Entries& entries) {
    // Emptied first, because InitDefaultValue only overwrites attributes that have a row and would
    // leave others at their old values.
    component.Reset();
    component.InitDefaultValue();
    AddAttr2Component(component, entries);
    component.UpdateAllCur2BaseAttr();
}

}   // namespace game::battle::PeripheryAttrTool
