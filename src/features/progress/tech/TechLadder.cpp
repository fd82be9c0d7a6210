/*
 * Arranges the two technology chains in rows for display, tells what stands in the way of a
 * purchase, and carries the purchase out. The ID that TechnologyData gives as next in a chain
 * decides both where a red dot may appear and whether the previous technology is still missing.
 * Buying repeats the obstacle check, takes the price, records the unlock and then notifies the
 * rest of the game.
 */
#include "features/progress/tech/TechLadder.h"

#include "data/analytics/TAEvents.h"
#include "data/blocks/TechnologyData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "tables/TechnologyCfg.h"
#include "ui_common/city/CityEntries.h"

namespace game::TechLadder {
namespace {

constexpr int normalType = 1, specialType = 2;
constexpr size_t perRow = 3;

TechnologyData& Data() { return GetData<TechnologyData>(); }
bool IsNormal(const TechnologyCfg& tech) { return tech.Type == normalType; }

bool IsOwned(const TechnologyCfg& tech) {
    return (IsNormal(tech) ? Data().UnLockNormalTechs : Data().UnLockSpecialTechs)->Has(tech.ID);
}

int NextLike(const TechnologyCfg& tech) {
    return IsNormal(tech) ? Data().GetNormalReddotId() : Data().GetSpecialReddotId();
}

TechItem ItemOf(const TechnologyCfg& tech, int next) {
    return {&tech, !IsOwned(tech), tech.ID == next && Data().CheckCanUnlock(next)};
}

}   // namespace

std::vector<TechSet> Build() {
    const auto normal = TechnologyData::GetChain(normalType), special = TechnologyData::GetChain(specialType);
    const int nextNormal = Data().GetNormalReddotId(), nextSpecial = Data().GetSpecialReddotId();
    // Rounding up gives 7 technologies 3 rows and leaves no row empty, so front() below has an
    // element to read.
    std::vector<TechSet> rows((normal.size() + perRow - 1) / perRow);
    // The chain starts in the bottom row: of 6 technologies, index 0 goes to row 5 / 3 = 1 and
    // index 5 to row 0.
    for (size_t i = 0; i < normal.size(); ++i)
        rows[(normal.size() - 1 - i) / perRow].TechItems.push_back(ItemOf(*normal[i], nextNormal));
    for (TechSet& row : rows) {
        row.Lv = row.TechItems.front().Config->UnlockLevel;
        // A special technology whose level matches no row is left out.
        for (const TechnologyCfg* tech : special)
            if (tech->UnlockLevel == row.Lv) row.Special = ItemOf(*tech, nextSpecial);
    }
    return rows;
}

TechObstacle FindObstacle(const TechnologyCfg& tech) {
    if (IsOwned(tech)) return TechObstacle::Owned;
    if (PlayerManager::Ins().GetLv() < tech.UnlockLevel) return TechObstacle::Level;
    if (tech.ID != NextLike(tech)) return TechObstacle::Previous;
    if (SimDataManager::Ins().GetResItemNum(tech.Resource[0]) < tech.Resource[1]) return TechObstacle::Price;
    return TechObstacle::None;
}

bool Buy(const TechnologyCfg& tech) {
    if (FindObstacle(tech) != TechObstacle::None) return false;
    constexpr std::string_view reason = TAEvents::NewResChangeReason::TechnologyUnlock;
    // A failed payment ends here, before the unlock is recorded.
    if (!SimDataManager::Ins().TrySpend(tech.Resource[0], tech.Resource[1], reason)) return false;
    Data().UnlockTech(tech.ID, IsNormal(tech) ? normalType : specialType);
    Data().UpdateAttr();
    ZaveDedi::EventMgr().Send(EventConfig::OnPowerUpgrade);
    CityEntries::Refresh("Power");
    return true;
}

bool HasRedDot() { return Data().HasCanUnLockNormalTech() || Data().HasCanUnlockSpecialTech(); }

}   // namespace game::TechLadder
