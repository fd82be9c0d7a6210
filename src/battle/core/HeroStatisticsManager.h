#pragma once

#include "battle/core/BaseManager.h"
#include "engine/core/collection/OrderedMap.h"

#include <string>
#include <vector>

namespace game::battle {

struct StatisticsData {
    int Cid = 0;
    std::string Icon = {};   // empty for an id that is no hero
    int Damage = 0;
    int Heal = 0;
};

struct SideStatistics {
    std::vector<StatisticsData> Heroes;   // by damage, highest first
    int TotalDamage = 0;
    int TotalHeal = 0;
};

// A skill that a side gets from a racial bond.
struct BondsSkill {
    int HeroId = 0, HeroQuality = 0, SkillId = 0, SkillListId = 0;
    float CD = 0;
    std::string Icon;
};

// Counts the damage that each kind of hero has dealt in this battle. In auto-chess only the player's side counts.
class HeroStatisticsManager final : public SharedManager<HeroStatisticsManager> {
public:
    HeroStatisticsManager() : SharedManager(XManagerPriority::HeroStatisticsManager, "HeroStatisticsManager") {}

    void UpdateDamage(int cid, int damage, ECamp camp);
    SideStatistics GetStatisticsData(bool isPlayer) const;

    std::vector<BondsSkill> PlayerBondsSkills, OpponentBondsSkills;
    int64_t PlayerOverflow = 0;   // the player's damage beyond what its victims had left

    // Nothing in the game calls this yet.
    void AddHero(int cid, ECamp camp) { Entry(cid, camp); }

private:
    StatisticsData* Entry(int cid, ECamp camp);   // null for a side that doesn't count

    engine::OrderedMap<int, StatisticsData> _player, _opponent;
};

}   // namespace game::battle
