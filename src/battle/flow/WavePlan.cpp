/*
 * Builds the monster list of one wave from a line-up and the stars on the board. The kinds are
 * narrowed by DrawKinds where needed and put in order by OrderByPriority, while GetHeroQuality
 * makes the running totals. GetWaveMonsters joins the two, reading kind and quality from a
 * monster's index. Nothing is kept between calls.
 */
#include "battle/flow/WavePlan.h"

#include "battle/core/XGameConfig.h"
#include "data/hero/HeroData.h"
#include "engine/core/Log.h"
#include "engine/core/collection/StableSort.h"
#include "engine/math/Random.h"
#include "framework/table/Rows.h"
#include "tables/HeroCfg.h"
#include "tables/HeroFightCfg.h"
#include "ui_common/tools/RandomChoice.h"

namespace game::battle::WavePlan {
namespace {

constexpr int qualityCount = XGameConfig::Monster::TopQuality + 1;
constexpr int lineUpPositions = 4;

int PriorityOf(const std::shared_ptr<HeroData>& hero) { return hero->Config()->MonsterCreatePriority; }

// Counts down from the last total. With {3, 3, 5, 5, 5}, indices 0 and 1 leave 5 and 4 and stop at
// quality 2, while indices 2 to 4 leave 3 or less and stop at 0. The loop ends because `left`
// cannot exceed the last total.
int GetQuliatyNew(const std::vector<int>& thresholds, int index) {
    const int left = thresholds.back() - index;
    int quality = 0;
    while (thresholds[size_t(quality)] < left) ++quality;
    return quality;
}

}   // namespace

LineUp DrawKinds(const LineUp& seaMonsters, int kinds) {
    const int positions = std::min(int(seaMonsters.size()), lineUpPositions);
    std::vector<int> drawn = CommonTools::GenerateRandomNumbers(0, positions, kinds);
    engine::StableSort(drawn);
    LineUp chosen;
    for (int position : drawn) chosen.push_back(seaMonsters[size_t(position)]);
    return chosen;
}

LineUp OrderByPriority(const LineUp& kinds) {
    LineUp leading, middle, trailing;
    for (const auto& hero : kinds) {
        const int priority = PriorityOf(hero);
        (priority > 0 ? leading : priority == 0 ? middle : trailing).push_back(hero);
    }
    // Priorities 1, 0, 3, -2, -5 come out as 3, 1, 0, -5, -2. Equal ones keep the order of
    // `kinds`, except the shuffled zeros.
    engine::StableSortBy(leading, [](const auto& hero) { return -PriorityOf(hero); });
    engine::SharedRandom().Shuffle(middle);
    engine::StableSortBy(trailing, PriorityOf);
    leading.insert(leading.end(), middle.begin(), middle.end());
    leading.insert(leading.end(), trailing.begin(), trailing.end());
    return leading;
}

// Stars 1 and 3 with `perHero` 2 and `minimum` 5 give {2, 2, 4, 4, 4}, then {3, 3, 5, 5, 5}.
std::vector<int> GetHeroQuality(std::span<const int> stars, int perHero, int minimum) {
    std::vector<int> thresholds(qualityCount);
    for (int star : stars)
        for (int quality = std::max(star - 1, 0); quality < qualityCount; ++quality)
            thresholds[size_t(quality)] += perHero;
    const int missing = std::max(minimum - thresholds.back(), 0);
    // Raising all totals alike adds monsters of quality 0 only.
    for (int& total : thresholds) total += missing;
    return thresholds;
}

std::vector<SpawnMonsterInfo> GetWaveMonsters(const LineUp& kinds, const std::vector<int>& thresholds) {
    std::vector<SpawnMonsterInfo> monsters;
    // The modulo below needs at least one kind.
    if (kinds.empty()) return monsters;
    for (int i = 0; i < thresholds.back(); ++i) {
        const HeroCfg& hero = *kinds[size_t(i) % kinds.size()]->Config();
        const auto* fight = FindRow<HeroFightCfg>(hero.HeroFightStarID);
        if (!fight || fight->SummonMonsterId.empty()) {
            engine::Log(engine::LogLevel::Error, "GetWaveMonsterNew heroID:", hero.ID, " 未找到配置");
            // The index is used up all the same, so the wave gets shorter but the others keep
            // their kind and quality.
            continue;
        }
        int quality = GetQuliatyNew(thresholds, i);
        if (const int known = int(fight->SummonMonsterId.size()); quality >= known) {
            engine::Log(engine::LogLevel::Error, "没有找到heroFightID:", fight->ID, "的品质:", quality + 1,
                        "的怪物配置,使用最后一个配置");
            quality = known - 1;
        }
        monsters.push_back({fight->SummonMonsterId[size_t(quality)], quality, hero.ID});
    }
    return monsters;
}

}   // namespace game::battle::WavePlan
