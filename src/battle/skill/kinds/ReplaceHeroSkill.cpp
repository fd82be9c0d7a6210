/*
 * Swaps the heroes on the targets' blocks and times the locks to the landing animation. Each
 * newcomer is locked as soon as he is placed, sinks for 1 s, bounces for 0.6 s and is then
 * unlocked. Between these steps the heroes are held by EntityRef, because they can disappear
 * during the waits.
 */
#include "battle/skill/kinds/ReplaceHeroSkill.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/CancelTokenManager.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/BattleBlock.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/HeroOperateSystemBase.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "engine/scene/Node.h"
#include "engine/tween/NodeTweens.h"

namespace game::battle {

namespace {

constexpr int castEffect = 187, arrivalEffect = 144, landingEffect = 186;

// Returns the new hero, or null if the old one is merging and stays.
HeroEntity* Replace(BattleBlock& block) {
    HeroOperateSystemBase* operations = block.Battle->GetHeroOperateSystem();
    if (!block.HeroEntity || !block.Battle->InBattle()) return nullptr;
    // Star and ID are read while the old hero is still on the block. Excluding his ID keeps the
    // roll from returning the same hero.
    const HeroRoll roll{.Star = block.HeroEntity->CurStar, .ExcludeHeroId = block.HeroEntity->ID};
    if (!operations->HeroReplace(block.Camp, block)) return nullptr;
    EffectManager::Ins()->ShowEffect(arrivalEffect, block.Tile);
    return operations->PlaceHero(block, roll);
}

// The camp's synthesis state is refreshed after each change, because it would otherwise still
// reflect the old lock.
void SetLocked(CombatEntity& hero, bool isLocked) {
    hero.AttrComponent->SetValue(AttrType::Lock, {.Override = isLocked ? 1.f : 0.f});
    hero.Battle->GetMapSystem()->GetTileBlocksByCamp(hero.Camp).UpdateCanSynthesisState();
}

// Starts the object one unit higher at twice its size. Both tweens last 1 s, the same as the first
// wait in Execute.
void Descend(engine::Node& object) {
    const engine::Vector3 position = object.LocalPosition(), scale = object.LocalScale();
    object.SetLocalPosition(position + engine::Vector3{0, 1, 0});
    object.SetLocalScale(scale * 2);
    engine::TweenLocalPosition(object, position, 1);
    engine::TweenScale(object, scale, 1);
}

// The scale is passed in rather than read from the object, so the bounce ends at the hero's own
// size even if the descent hasn't quite finished. It takes 0.3 + 0.3 s, which is the second wait
// in Execute.
void Bounce(engine::Node& object, engine::Vector3 scale) {
    EffectManager::Ins()->ShowEffect(landingEffect, object.Position());
    engine::TweenSequence({engine::TweenScale(object, scale * 1.3f, 0.3f), engine::TweenScale(object, scale, 0.3f)});
}

}   // namespace

engine::Task<> ReplaceHeroSkill::Execute() {
    std::vector<BattleBlock*> blocks;
    for (const EntityRef& target : GetAttackTargets()) {
        const HeroEntity* hero = AsHero(target.Get());
        if (hero && hero->GetBlock()) blocks.push_back(hero->GetBlock());
    }
    // With nothing to replace, the cast ends without animation or effect.
    if (blocks.empty()) co_return;
    PlayEnemyAnimation();
    EffectManager::Ins()->ShowEffect(castEffect, Owner->EntityObj);

    std::vector<std::pair<EntityRef, engine::Vector3>> newcomers;   // with their own scale
    for (BattleBlock* block : blocks) {
        HeroEntity* hero = Replace(*block);
        if (!hero) continue;
        // The scale must be read before Descend doubles it.
        newcomers.emplace_back(hero, hero->EntityObj->LocalScale());
        SetLocked(*hero, true);
        Descend(*hero->EntityObj);
    }
    co_await engine::Delay(1000, TokenOf(CancelTokenType::Skill));
    for (const auto& [hero, scale] : newcomers)
        if (hero && hero->EntityObj) Bounce(*hero->EntityObj, scale);
    co_await engine::Delay(600, TokenOf(CancelTokenType::Skill));
    for (const auto& [hero, scale] : newcomers)
        if (hero) SetLocked(*hero, false);
}

}   // namespace game::battle
