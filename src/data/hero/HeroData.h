#pragma once

#include "engine/core/collection/OrderedMap.h"
#include "engine/core/value/Record.h"

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace game {

struct HeroCfg;
struct SkillLevelCfg;

// The camps of HeroCfg::CampType. All is for filters only.
enum class EFilterType { All, Pirate, SeaMonster, Captain };

// One hero that the player owns. Save HeroSystemData after changing one.
struct HeroData {
    HeroData() = default;
    HeroData(int cid, int lv);   // one more of this kind

    std::string Uid;   // unique: a player may own several heroes of one row
    int Cid = 0;       // the row of HeroCfg
    int Lv = 0;
    bool LeaderSkillActive = false;
    engine::OrderedMap<int, int> CardDressedIndex;             // line-up to slot; missing: not in that line-up
    std::optional<engine::OrderedMap<int, int>> SkillLevels;   // of captains: skill group to level
    int SkillResetCount = 0;

    const HeroCfg* Config() const;   // null if the table no longer has the row
    int CampType() const;            // 1 pirate, 2 sea monster, 3 captain
    bool IsOfCamp(EFilterType camp) const { return camp == EFilterType::All || CampType() == int(camp); }
    int Quality() const;

    void Upgrade() { ++Lv; }

    // Returns the slot in the current line-up, or -1.
    int GetDressedIndex() const;
    void SetDressedIndex(int index);

    // The skills of a captain. Levels are given in the order of the hero's row.
    void InitSkillPoint();
    void SetCaptainSkill(std::span<const int> skillLevels);
    void CaptainSkillUpgrade(int group);
    // The row of each skill at its level; with those that are not learned yet, at level 0.
    std::vector<const SkillLevelCfg*> GetCaptainSkillLevelCfgList(bool containUnlockSkill);
    engine::OrderedMap<int, int> GetCostPoints();   // spent, by skill group

    // For the battle, whose changes must not reach the roster.
    std::shared_ptr<HeroData> DeepCopy() const;

private:
    engine::OrderedMap<int, int>& Levels();
};
RECORD(HeroData, Uid, Cid, Lv, LeaderSkillActive, CardDressedIndex, SkillLevels, SkillResetCount)

using HeroList = std::vector<std::shared_ptr<HeroData>>;

}   // namespace game
