#pragma once

#include <span>

namespace game {
struct FightPastChallengeCfg;
struct XLevelCfg;
}   // namespace game

// Loads the effects of some monsters' skills and puts one of each into the pool, so that their first cast doesn't
// stall.
namespace game::battle {

void PreLoadEffectAsset(std::span<const int> monsterIds);
void PreLoadEffectAsset(const XLevelCfg& level);

// Nothing in the game calls this yet.
void PreLoadEffectAsset(const FightPastChallengeCfg& challenge);

}   // namespace game::battle
