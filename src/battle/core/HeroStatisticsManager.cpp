/*
 * Adds up damage per hero id in one map for each side and builds sorted copies with totals for
 * display. An entry is created the first time its id is counted.
 */
#include "battle/core/HeroStatisticsManager.h"

#include "battle/core/BattleContext.h"
#include "engine/core/collection/StableSort.h"
#include "engine/math/Numbers.h"
#include "framework/define/PathDF.h"
#include "framework/table/Rows.h"
#include "tables/HeroCfg.h"

namespace game::battle {
namespace {

// Adds in 64 bits and clamps, so a huge total stays at the int limit instead of wrapping to a
// negative number.
void AddTo(int& total, int amount) { total = engine::ClampToInt(int64_t(total) + amount); }

}   // namespace

void HeroStatisticsManager::UpdateDamage(int cid, int damage, ECamp camp) {
    if (StatisticsData* entry = Entry(cid, camp)) AddTo(entry->Damage, damage);
}

SideStatistics HeroStatisticsManager::GetStatisticsData(bool isPlayer) const {
    SideStatistics side{.Heroes = (isPlayer ? _player : _opponent).Values()};
    // Healing only breaks ties: 100 damage and 5 healing comes before 100 and 0, but after 101 and
    // 0.
    engine::StableSort(side.Heroes, [](const StatisticsData& a, const StatisticsData& b) {
        return a.Damage != b.Damage ? a.Damage > b.Damage : a.Heal > b.Heal;
    });
    for (StatisticsData& hero : side.Heroes) {
        if (const HeroCfg* row = FindRow<HeroCfg>(hero.Cid)) hero.Icon = PathDF::Common + row->HeroIcon;
        AddTo(side.TotalDamage, hero.Damage);
        AddTo(side.TotalHeal, hero.Heal);
    }
    return side;
}

StatisticsData* HeroStatisticsManager::Entry(int cid, ECamp camp) {
    const BattleContext* context = BattleContext::Current();
    // Returns before an entry is made, so UpdateDamage drops the amount.
    if (camp == ECamp::Opponent && context && context->Type == CombatType::AutoChess) return nullptr;
    auto& side = camp == ECamp::Player ? _player : _opponent;
    StatisticsData* known = side.Find(cid);
    return known ? known : &side.Set(cid, {.Cid = cid});
}

}   // namespace game::battle
