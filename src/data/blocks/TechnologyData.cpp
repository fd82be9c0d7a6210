/*
 * Records which technologies are unlocked and turns them into bonuses. UnlockTech only marks an
 * id. UpdateAttr rebuilds the three bonus properties from both flag maps, passing each row to
 * CalAttrByType. GetChain sets the order, and NextOf walks it to find the tech that is due.
 */
#include "data/blocks/TechnologyData.h"

#include "data/items/ItemsData.h"
#include "data/player/PlayerDB.h"
#include "data/record/DBNameConfig.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/collection/StableSort.h"
#include "framework/table/TableManager.h"
#include "tables/TechnologyCfg.h"

#include <utility>

namespace game {
namespace {

enum TechType { Normal = 1, Special };
enum ValueType { HeroSize = 1, Wall, SkillList = 100 };

std::vector<int> ToVector(const CfgArray<int>& numbers) { return {numbers.begin(), numbers.end()}; }

int NextOf(const engine::OrderedMap<int, bool>& unlocked, int type) {
    // The first gap counts, even if a later tech of the chain is already unlocked.
    for (const TechnologyCfg* tech : TechnologyData::GetChain(type))
        if (!unlocked.Has(tech->ID)) return tech->ID;
    return -1;
}

}   // namespace

TechnologyData::TechnologyData() : DataBlock(DBNameConfig::TechnologyDBName) {}

std::vector<const TechnologyCfg*> TechnologyData::GetChain(int type) {
    std::vector<const TechnologyCfg*> chain;
    for (const TechnologyCfg& tech : TableManager::Ins().GetTable<TechnologyCfg>())
        if (tech.Type == type) chain.push_back(&tech);
    // UnlockLevel decides and Sequence breaks ties: (5, 2) comes before (5, 3), and that before
    // (6, 1).
    engine::StableSortBy(chain, [](const auto* tech) { return std::pair(tech->UnlockLevel, tech->Sequence); });
    return chain;
}

void TechnologyData::UnlockTech(int id, int type) {
    if (type == Normal) UnLockNormalTechs.Edit().Set(id, true);
    if (type == Special) UnLockSpecialTechs.Edit().Set(id, true);
}

void TechnologyData::UpdateAttr() {
    // CalAttrByType appends, so without clearing first a second run would enter each bonus twice.
    HeroSizeValues = {};
    WallAttr = {};
    SkillListIds = {};
    for (const auto* chain : {&UnLockNormalTechs.Get(), &UnLockSpecialTechs.Get()})
        for (const auto& [id, isUnlocked] : *chain)
            if (const auto* tech = TableManager::Ins().GetTableData<TechnologyCfg>(id)) CalAttrByType(*tech);
}

void TechnologyData::CalAttrByType(const TechnologyCfg& tech) {
    if (tech.ValueType == SkillList) SkillListIds.Edit().push_back(tech.ValueParam[0][0]);
    if (tech.ValueType == Wall)
        for (const CfgArray<int>& attribute : tech.ValueParam) WallAttr.Edit().push_back(ToVector(attribute));
    if (tech.ValueType == HeroSize) {
        // The first number is the size, the rest one attribute: {2, 7, 10, 5} adds {7, 10, 5} to
        // size 2. Further techs for that size add to the same entry.
        for (const CfgArray<int>& attribute : tech.ValueParam) {
            HeroSizeTechStruct& size = HeroSizeValues.Edit()[attribute[0]];
            size.GridNumb = attribute[0];
            size.AttrValues.emplace_back(attribute.begin() + 1, attribute.end());
        }
    }
}

int TechnologyData::GetNormalReddotId() const { return NextOf(UnLockNormalTechs, Normal); }

int TechnologyData::GetSpecialReddotId() const { return NextOf(UnLockSpecialTechs, Special); }

bool TechnologyData::CheckCanUnlock(int id) const {
    const auto* tech = TableManager::Ins().GetTableData<TechnologyCfg>(id);
    // Resource holds an item id and the count needed. An id without a row gives false before
    // Resource is read.
    return tech && GetData<ItemsData>().GetNumById(tech->Resource[0]) >= tech->Resource[1] &&
           GetData<PlayerDB>().Lv >= tech->UnlockLevel;
}

}   // namespace game
