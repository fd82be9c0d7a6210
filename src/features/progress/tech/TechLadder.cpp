#include "features/progress/tech/TechLadder.h"

#include "data/analytics/TAEvents.h"
#include "data/blocks/TechnologyData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "framework/table/Rows.h"
#include "tables/TechnologyCfg.h"
#include "ui_common/city/CityEntries.h"

#include <algorithm>
#include <functional>

namespace game::TechLadder {
namespace {

constexpr int normalType = 1, specialType = 2;
constexpr size_t perRow = 3;

TechnologyData& Data() { return GetData<TechnologyData>(); }
bool IsNormal(const TechnologyCfg& tech) { return tech.Type == normalType; }

bool IsOwned(const TechnologyCfg& tech) {
    return (IsNormal(tech) ? Data().UnLockNormalTechs : Data().UnLockSpecialTechs)->Has(tech.ID);
}

TechItem ItemOf(const TechnologyCfg& tech) {
    const int next = IsNormal(tech) ? Data().GetNormalReddotId() : Data().GetSpecialReddotId();
    return {&tech, !IsOwned(tech), tech.ID == next && Data().CheckCanUnlock(next)};
}

// The technologies of the top row have no predecessor.
const TechnologyCfg* FindPreviousNormal(const TechnologyCfg& tech) {
    const std::vector<TechSet> rows = Build();
    const TechnologyCfg* previous = nullptr;
    for (size_t row = rows.size() - 1; row > 0; --row) {
        for (const TechItem& item : rows[row].TechItems) {
            if (item.Config->ID == tech.ID) return previous;
            previous = item.Config;
        }
    }
    return nullptr;
}

const TechnologyCfg* FindPreviousSpecial(const TechnologyCfg& tech) {
    const TechnologyCfg* previous = nullptr;
    for (const TechnologyCfg& other : AllRows<TechnologyCfg>()) {
        if (IsNormal(other) || other.UnlockLevel >= tech.UnlockLevel) continue;
        if (!previous || other.UnlockLevel >= previous->UnlockLevel) previous = &other;
    }
    return previous;
}

}   // namespace

std::vector<TechSet> Build() {
    std::vector<const TechnologyCfg*> normal;
    for (const TechnologyCfg& tech : AllRows<TechnologyCfg>())
        if (IsNormal(tech)) normal.push_back(&tech);
    std::ranges::stable_sort(normal, std::greater(), &TechnologyCfg::UnlockLevel);

    std::vector<TechSet> rows((normal.size() + perRow - 1) / perRow);
    for (size_t i = 0; i < normal.size(); ++i) rows[i / perRow].TechItems.push_back(ItemOf(*normal[i]));
    for (TechSet& row : rows) {
        std::ranges::stable_sort(row.TechItems, {}, [](const TechItem& item) { return item.Config->Sequence; });
        row.Lv = row.TechItems.front().Config->UnlockLevel;
        for (const TechnologyCfg& tech : AllRows<TechnologyCfg>())
            if (!IsNormal(tech) && tech.UnlockLevel == row.Lv) row.Special = ItemOf(tech);
    }
    return rows;
}

TechObstacle FindObstacle(const TechnologyCfg& tech) {
    if (IsOwned(tech)) return TechObstacle::Owned;
    if (PlayerManager::Ins().GetLv() < tech.UnlockLevel) return TechObstacle::Level;
    const TechnologyCfg* previous = IsNormal(tech) ? FindPreviousNormal(tech) : FindPreviousSpecial(tech);
    if (previous && !IsOwned(*previous)) return TechObstacle::Previous;
    if (SimDataManager::Ins().GetResItemNum(tech.Resource[0]) < tech.Resource[1]) return TechObstacle::Price;
    return TechObstacle::None;
}

bool Buy(const TechnologyCfg& tech) {
    if (FindObstacle(tech) != TechObstacle::None) return false;
    constexpr std::string_view reason = TAEvents::NewResChangeReason::TechnologyUnlock;
    if (!SimDataManager::Ins().TrySpend(tech.Resource[0], tech.Resource[1], reason)) return false;
    Data().UnlockTech(tech.ID, IsNormal(tech) ? normalType : specialType);
    Data().UpdateAttr();
    ZaveDedi::EventMgr().Send(EventConfig::OnPowerUpgrade);
    CityEntries::Refresh("Power");
    return true;
}

bool HasRedDot() { return Data().HasCanUnLockNormalTech() || Data().HasCanUnlockSpecialTech(); }

}   // namespace game::TechLadder
