/*
 * Looks up a hero's traits in his HeroCfg row and keeps his slots and captain skill levels. The
 * skill methods take the list of skills from CaptainSkills and the stored levels from Levels,
 * which fills in the starting skills on first use, so even GetCostPoints may change the hero.
 * Slots refer to the line-up that is current at the time of the call.
 */
#include "data/hero/HeroData.h"

#include "data/hero/HeroSystemData.h"
#include "data/save/LocalDataManager.h"
#include "engine/math/Random.h"
#include "framework/table/TableManager.h"
#include "tables/HeroCfg.h"
#include "tables/SkillLevelCfg.h"

#include <algorithm>

namespace game {
namespace {

// An entry of HeroCfg::SkilledText.
struct CaptainSkill {
    bool IsLearnedFromStart;
    int Group;
};

std::vector<CaptainSkill> CaptainSkills(const HeroData& hero) {
    std::vector<CaptainSkill> skills;
    // An entry {0, 12} is a skill of group 12 that is learned from the start; with another first
    // number it has to be learned.
    if (const HeroCfg* row = hero.Config())
        for (const auto& skill : row->SkilledText) skills.push_back({skill[0] == 0, skill[1]});
    return skills;
}

int CurrentGroup() { return GetData<HeroSystemData>().CardGroupId; }

}   // namespace

HeroData::HeroData(int cid, int lv) : Uid(engine::NewGuid()), Cid(cid), Lv(lv) {}

const HeroCfg* HeroData::Config() const { return TableManager::Ins().GetTableData<HeroCfg>(Cid); }

int HeroData::CampType() const {
    const HeroCfg* row = Config();
    // 0 is no camp, so a hero without a row passes only the filter All.
    return row ? row->CampType : 0;
}

int HeroData::Quality() const {
    const HeroCfg* row = Config();
    return row ? row->Quality : 0;
}

int HeroData::GetDressedIndex() const { return CardDressedIndex.Get(CurrentGroup(), -1); }

void HeroData::SetDressedIndex(int index) {
    if (index == -1) {
        // A missing entry is what GetDressedIndex reports as -1, so nothing is stored for it.
        CardDressedIndex.Remove(CurrentGroup());
    } else {
        CardDressedIndex.Set(CurrentGroup(), index);
    }
}

void HeroData::InitSkillPoint() {
    // Drops any levels there were. Skills not learned from the start get no entry, which is how
    // they differ from learned ones at level 0.
    SkillLevels.emplace();
    for (const CaptainSkill& skill : CaptainSkills(*this))
        if (skill.IsLearnedFromStart) SkillLevels->Set(skill.Group, 0);
}

engine::OrderedMap<int, int>& HeroData::Levels() {
    if (!SkillLevels) InitSkillPoint();
    return *SkillLevels;
}

void HeroData::SetCaptainSkill(std::span<const int> skillLevels) {
    const std::vector<CaptainSkill> skills = CaptainSkills(*this);
    // Matched by position. If the lists differ in length, the surplus is ignored and the remaining
    // skills keep their levels.
    for (size_t i = 0; i < std::min(skills.size(), skillLevels.size()); ++i)
        Levels().Set(skills[i].Group, skillLevels[i]);
}

void HeroData::CaptainSkillUpgrade(int group) { ++Levels()[group]; }

std::vector<const SkillLevelCfg*> HeroData::GetCaptainSkillLevelCfgList(bool containUnlockSkill) {
    std::vector<const SkillLevelCfg*> rows;
    if (!IsOfCamp(EFilterType::Captain)) return rows;
    const auto levels = TableManager::Ins().GetTable<SkillLevelCfg>();
    for (const CaptainSkill& skill : CaptainSkills(*this)) {
        if (!containUnlockSkill && !Levels().Has(skill.Group)) continue;
        const int level = Levels().Get(skill.Group);
        const auto row = std::ranges::find_if(
            levels, [&](const SkillLevelCfg& each) { return each.Group == skill.Group && each.Level == level; });
        // A skill whose level has no row is left out, so the result can be shorter than the hero's
        // list of skills.
        if (row != levels.end()) rows.push_back(row);
    }
    return rows;
}

engine::OrderedMap<int, int> HeroData::GetCostPoints() {
    engine::OrderedMap<int, int> points;
    if (!IsOfCamp(EFilterType::Captain)) return points;
    for (const CaptainSkill& skill : CaptainSkills(*this)) {
        const int level = Levels().Get(skill.Group);
        int& spent = points[skill.Group];
        // A row's SkillPoint pays for the step up from its level: at level 3, the rows of levels
        // 0, 1 and 2 are added up.
        for (const SkillLevelCfg& row : TableManager::Ins().GetTable<SkillLevelCfg>())
            if (row.Group == skill.Group && row.Level < level) spent += row.SkillPoint;
    }
    return points;
}

std::shared_ptr<HeroData> HeroData::DeepCopy() const {
    // Copies the Uid too, so the copy still tells which hero of the roster it stands for.
    auto copy = std::make_shared<HeroData>(*this);
    copy->SkillResetCount = 0;
    return copy;
}

}   // namespace game
