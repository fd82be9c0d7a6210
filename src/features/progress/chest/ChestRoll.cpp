#include "features/progress/chest/ChestRoll.h"

#include "data/DataManager.h"
#include "data/hero/HeroQuality.h"
#include "data/hero/HeroTool.h"
#include "engine/math/Random.h"
#include "framework/define/GameConfig.h"
#include "framework/table/Rows.h"
#include "tables/HeroCfg.h"
#include "tables/RankBoxCfg.h"
#include "ui_common/tools/RandomChoice.h"

#include <algorithm>

namespace game {
namespace {

// Chip item ids, by the quality of their heroes.
struct Pools {
    std::vector<int> Common, Rare, Epic, Legendary;
};

Pools GetHeroPool() {
    Pools pools;
    for (const int id : HeroTool::GetAvailableHeroIds().HeroIds) {
        const HeroCfg& hero = GetRow<HeroCfg>(id);
        if (hero.CampType == int(EFilterType::Captain)) continue;
        std::vector<int>& pool = hero.Quality == HeroQuality::Legendary ? pools.Legendary
                                 : hero.Quality == HeroQuality::Epic    ? pools.Epic
                                 : hero.Quality == HeroQuality::Rare    ? pools.Rare
                                                                        : pools.Common;
        pool.push_back(hero.ChipToHero[0]);
    }
    return pools;
}

// Draws `heroes` different heroes. Each gets one chip, and the other chips are spread among them at random.
void Spread(int chips, int heroes, std::vector<int> pool, RewardMap& rewards) {
    const int count = std::min({std::max(heroes, 1), int(pool.size()), chips});
    if (count < 1) return;
    engine::Rng& random = engine::SharedRandom();
    random.Shuffle(pool);
    for (int chip = 0; chip < chips; ++chip) ++rewards[pool[size_t(chip < count ? chip : random.Range(0, count))]];
}

// Picks one of the rows [heroes, chips, weight] and returns the chips that it gave.
int RandomQualityHero(const CfgArray<CfgArray<int>>& rows, const std::vector<int>& pool, RewardMap& rewards) {
    if (rows.empty() || pool.empty()) return 0;
    std::vector<int> weights;
    for (const CfgArray<int>& row : rows) weights.push_back(row[2]);
    const CfgArray<int>& row = rows[size_t(CommonTools::WeightRandom(weights))];
    Spread(row[1], row[0], pool, rewards);
    return row[1];
}

// TypeNum is the number of different heroes, or its lowest and highest value.
void RandomCommonHero(const RankBoxCfg& chest, int chips, const std::vector<int>& pool, RewardMap& rewards) {
    const CfgArray<int>& range = chest.TypeNum;
    Spread(chips, range.empty() ? 1 : engine::SharedRandom().Range(range.front(), range.back() + 1), pool, rewards);
}

}   // namespace

RewardMap RollChest(const RankBoxCfg& chest) {
    if (chest.ID == GameConfig::Guide::GuideBoxRewardId) return {{DataManager::GlobalInt("R7GuildHeroId"), 1}};
    const Pools pools = GetHeroPool();
    RewardMap rewards;
    int left = chest.Num;
    left -= RandomQualityHero(chest.LegendNum, pools.Legendary, rewards);
    left -= RandomQualityHero(chest.EpicNum, pools.Epic, rewards);
    left -= RandomQualityHero(chest.RareNum, pools.Rare, rewards);
    RandomCommonHero(chest, left, pools.Common, rewards);
    return rewards;
}

}   // namespace game
