/*
 * Warms the pool by getting each effect and releasing it straight away without playing it; the
 * config overloads only work out the monster ids. EffectManager must already exist, since its
 * pointer is used unchecked.
 */
#include "battle/effect/EffectPreload.h"

#include "battle/core/AssetCacheManager.h"
#include "battle/effect/EffectManager.h"

namespace game::battle {

void PreLoadEffectAsset(std::span<const int> monsterIds) {
    EffectManager& effects = *EffectManager::Ins();
    for (int effectId : AssetCacheManager::EffectsOfMonsters(monsterIds))
        effects.ReleaseEffect(&effects.GetEffect(effectId));
}

void PreLoadEffectAsset(const XLevelCfg& level) { PreLoadEffectAsset(AssetCacheManager::MonstersOf(level)); }

void PreLoadEffectAsset(const FightPastChallengeCfg& challenge) {
    PreLoadEffectAsset(AssetCacheManager::MonstersOf(challenge));
}

}   // namespace game::battle
