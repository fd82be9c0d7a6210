#include "battle/entity/death/DeathComponent.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/BattleEvents.h"
#include "battle/core/CancelTokenManager.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/SummonEntity.h"
#include "battle/entity/anim/HeroAnimatorComponent.h"
#include "battle/entity/anim/MonsterAnimatorComponent.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/entity/buff/BuffComponent.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "engine/physics/Collider.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "tables/XMonsterCfg.h"

namespace game::battle {

namespace {

// Spawned on the monster, so it can only ever release the life that died.
engine::Task<> ReleaseAfterAnimation(MonsterEntity* monster) {
    co_await monster->MonsterAnimatorComponent->SetDie();
    monster->Battle->Context.Entities().ReleaseMonster(monster);
}

}   // namespace

void DeathComponent::Death(DeathType type) {
    if (Type != DeathType::ALIVE) return;
    Type = type;
    DoDeath();
}

void DeathComponent::Reset() {
    Murderer = nullptr;
    Type = DeathType::ALIVE;
}

void MonsterDeathComponent::DoDeath() {
    MonsterEntity& monster = *AsMonster(Entity);
    if (monster.GetCollider()) monster.GetCollider()->SetEnabled(false);
    Spawn(monster, ReleaseAfterAnimation(&monster));
    if (EffectManager* effects = EffectManager::Ins()) {
        if (monster.IsNeedShowDieEffect && monster.Config->DieEffect > 0)
            effects->ShowEffect(monster.Config->DieEffect, monster.Position());
        if (monster.IsBoss()) effects->ShowBossDieEffect(monster.Position());
        effects->RemoveShareLink(monster);
    }
    if (monster.Camp == ECamp::Opponent && Type != DeathType::SystemKilled) {
        auto& kills = PlayerManager::Ins().PlayerData().KillMonsterNum;
        kills = kills + 1;
        monster.Battle->UpdateKillCount(1);
    }
    monster.BuffComponent->ClearBuffs();
    monster.TileFloorBuffs.clear();
    monster.HideDecorations();

    ZaveDedi::StrEventMgr().Notify(BattleSkillEvent::OnMonsterDead, {&monster});
    ZaveDedi::EventMgr().Send(XEventConfig::XGame::OnMonsterDeath, {.Monster = &monster});
    monster.Battle->Listener().OnMonsterDie(monster);
}

void HeroDeathComponent::DoDeath() {
    Spawn(*Entity, AsHero(Entity)->AnimatorComponent->SetDie());
    Entity->BuffComponent->ClearDeathBuffs();
}

void SummonDeathComponent::DoDeath() {
    // The release removes all its buffs.
    Entity->Battle->Context.Entities().ReleaseSummon(static_cast<SummonEntity*>(Entity));
}

void DeathAttackComponent::OnDeathAttack() {
    Entity->AttrComponent->SetValue(AttrType::HP, {.Override = 0.f});
    if (Entity->IsMonster()) Entity->DeathComp->Death(DeathType::SystemKilled);
}

}   // namespace game::battle
