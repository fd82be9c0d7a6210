#pragma once

#include "data/record/DataBlock.h"
#include "engine/core/value/Record.h"

#include <vector>

namespace game {

struct TechnologyCfg;

// Attributes that heroes of one size get.
struct HeroSizeTechStruct {
    int GridNumb = 0;   // the size
    std::vector<std::vector<int>> AttrValues;
};
RECORD(HeroSizeTechStruct, GridNumb, AttrValues)

// The technology tree: a chain of normal and one of special techs, each unlocked one after the other.
class TechnologyData : public DataBlock {
    using Flags = engine::OrderedMap<int, bool>;

public:
    TechnologyData();

    // The bonuses of the unlocked technologies, see UpdateAttr.
    Property<engine::OrderedMap<int, HeroSizeTechStruct>> HeroSizeValues{this, "HeroSizeValues"};   // by size
    Property<std::vector<std::vector<int>>> WallAttr{this, "WallAttr"};
    Property<std::vector<int>> SkillListIds{this, "SkillListIds"};

    // In the order in which they were unlocked.
    Property<Flags> UnLockNormalTechs{this, "UnLockNormalTechs"};
    Property<Flags> UnLockSpecialTechs{this, "UnLockSpecialTechs"};

    // The technologies of type 1 (normal) or 2 (special), in the order in which they are unlocked.
    static std::vector<const TechnologyCfg*> GetChain(int type);
    // The cost is the caller's business, and so is UpdateAttr afterwards.
    void UnlockTech(int id, int type);
    void UpdateAttr();

    // The tech that is next in its chain; -1 at the end.
    int GetNormalReddotId() const;
    int GetSpecialReddotId() const;
    bool IsComplete() const { return GetNormalReddotId() < 0 && GetSpecialReddotId() < 0; }

    // Whether its item and the player's level suffice.
    bool CheckCanUnlock(int id) const;
    bool HasCanUnLockNormalTech() const { return CheckCanUnlock(GetNormalReddotId()); }
    bool HasCanUnlockSpecialTech() const { return CheckCanUnlock(GetSpecialReddotId()); }

private:
    void CalAttrByType(const TechnologyCfg& tech);
};

}   // namespace game
