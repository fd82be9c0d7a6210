#pragma once

#include "battle/core/Combatant.h"

#include <span>
#include <vector>

// What a wave is made of. The line-up's sea monsters give the kinds, the pirates on the board their number and quality.
namespace game::battle {

struct SpawnMonsterInfo {
    int MonsterID = 0;   // XMonsterCfg
    int Quality = 0;     // from 0
    int HeroID = 0;
};

namespace WavePlan {

// Draws `kinds` of the first four sea monsters. They stay in line-up order.
LineUp DrawKinds(const LineUp& seaMonsters, int kinds);

// Positive MonsterCreatePriority first, highest first; then those of 0 at random; then the negative ones, lowest first.
LineUp OrderByPriority(const LineUp& kinds);

// Five running totals: entry k counts the monsters of quality k or lower. Each star brings `perHero` monsters of its
// quality, and the lowest quality fills the wave up to `minimum`.
std::vector<int> GetHeroQuality(std::span<const int> stars, int perHero, int minimum);

// The monsters in the order of their birth: the kinds take turns while the quality falls. Empty without kinds.
std::vector<SpawnMonsterInfo> GetWaveMonsters(const LineUp& kinds, const std::vector<int>& thresholds);

}   // namespace WavePlan

}   // namespace game::battle
