/*
 * Gives the summoning skills their common course and their tools for making monsters. Execute
 * waits for the preparation, then calls the subclass's DoSummon and finally AfterSummon. A monster
 * gets its attributes first, then OnBorn, then its position, and ShowSummonEffect can hide it
 * afterwards until a thrown effect lands. The owner's position is saved at the start of the cast,
 * because he may be dead when it is needed.
 */
#include "battle/skill/kinds/SummonSkill.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/GameObjUtils.h"
#include "battle/effect/EffectManager.h"
#include "battle/effect/ParabolaLine.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/death/DeathComponent.h"
#include "engine/core/task/Wait.h"
#include "engine/math/Numbers.h"
#include "framework/log/Debugger.h"
#include "tables/XMonsterCfg.h"

namespace game::battle {

namespace {

// Visibility and walking are switched together, so that a hidden monster doesn't move off the spot
// where its effect will land.
void SetInPlay(CombatEntity& monster, bool isInPlay) {
    GameObjUtils::SetActiveSafe(monster.EntityObj.Get(), isInPlay);
    monster.SetCanWalk(isInPlay);
}

// Spawned on the monster. An effect that doesn't loop can end before it lands.
engine::Task<> AppearAfter(MonsterEntity* monster, EffectRef effect) {
    while (effect) co_await engine::NextFrame();
    // Reached once the effect's reference is empty, whether the landing released it or it ended by
    // itself.
    SetInPlay(*monster, true);
}

// Each pair in the row is a type and a value, and a value of 0 asks for the hero's. HP is taken
// from his MaxHP, so a hero at 300 of 1000 still gives 1000.
void LendAttributes(const CombatEntity& hero, MonsterEntity& monster) {
    for (const CfgArray<int> pair : monster.Config->Attribute) {
        if (pair.size() < 2 || pair[1] != 0) continue;
        const auto type = AttrType(pair[0]);
        monster.AmendmentAttribute(type, float(hero.GetAttValue(type == AttrType::HP ? AttrType::MaxHP : type)));
    }
}

}   // namespace

engine::Task<> SummonSkill::DoSkill(EntityRef) {
    if (!IsOwnerPresent() || !Owner->EntityObj) return {};
    _summonPos = Owner->Position();
    // The given target is dropped, as summoning needs none.
    return CollisionSkill::DoSkill(nullptr);
}

engine::Task<> SummonSkill::Execute() {
    OnBeginAttack();
    co_await Prepare();
    // A monster whose camp was wiped out while it charged brings no reinforcements: the wave is over.
    const bool isWipedOut = IsInitiative() && Owner->DeathComp && Owner->DeathComp->Type == DeathType::SystemKilled;
    if (!IsOwnerPresent() || isWipedOut) co_return;
    DoSummon();
    AfterSummon();
}

void SummonSkill::AfterSummon() {
    DoReleaseEffect();
    const engine::Vector3 position = Owner->Position();
    // The span refers to a local variable and holds one position, the owner's own.
    OnShootFinished({&position, 1});
}

bool SummonSkill::HasParams(size_t count) const {
    if (GetTypeParamsCfg().size() >= count) return true;
    Debugger::LogError(LogKey::LE, "召唤技能参数错误");
    return false;
}

int SummonSkill::IntParam(size_t index) const { return engine::ToInt(GetTypeParamsCfg()[index]); }

engine::Vector3 SummonSkill::GetOrigin() const { return Owner->IsDead() ? _summonPos : Owner->Position(); }

MonsterEntity& SummonSkill::CreateMonster(int monsterId, engine::Vector3 position) const {
    return Battle().Entities().CreateMonster(Battle(), Owner->Camp, monsterId, position);
}

MonsterEntity& SummonSkill::SummonFromRow(int monsterId, engine::Vector3 position,
                                          std::span<const float> powerUp) const {
    MonsterEntity& monster = CreateMonster(monsterId, position);
    // A sea monster's row gives no life of its own.
    CombatEntity& model = Owner->IsMonster() ? *Owner : monster;
    monster.ConfigAttrFromMoster(*monster.Config, 0, model, nullptr, powerUp);
    // The hero's values must be in place before OnBorn runs.
    if (Owner->Type == EntityType::HERO) LendAttributes(*Owner, monster);
    monster.OnBorn();
    monster.EntityObj->SetPosition(position);
    return monster;
}

void SummonSkill::ShowSummonEffect(MonsterEntity& monster) const {
    // A row value below 1 means no effect, and the monster is then in play at once.
    if (monster.Config->SummonEffect < 1) return;
    const EffectRef effect = EffectManager::Ins()->ShowEffect(monster.Config->SummonEffect, GetOrigin());
    // Leaves before the monster is hidden, since there is no landing to wait for.
    if (!effect || !effect->Eobj()) return;
    SetInPlay(monster, false);
    Spawn(monster, AppearAfter(&monster, effect));
    // Releasing the effect on landing is what ends the wait in AppearAfter.
    effect->Eobj()->GetOrAdd<ParabolaLine>().StartThrow(GetOrigin(), monster.Position(),
                                                        [effect] { EffectManager::Ins()->ReleaseEffect(effect); });
}

}   // namespace game::battle
