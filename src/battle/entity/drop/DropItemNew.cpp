#include "battle/entity/drop/DropItemNew.h"

#include "battle/core/BattleContext.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/MonoComponent.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "engine/anim/Skeleton.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Node.h"

namespace game::battle {

namespace {

void ShowEffect(int effectId, engine::Vector3 position) {
    if (EffectManager* effects = EffectManager::Ins(); effects && effectId > 0) effects->ShowEffect(effectId, position);
}

}   // namespace

void DropItemNew::Init(const DropItemNewInfo& info) {
    Info = info;
    _round = 0;
    _enable = true;
    Object().SetPosition(Info.Position);
    Object().SetShown(true);
    for (engine::Node& child : Object().Children()) child.SetShown(child.Name() == Info.ChildName);
    ShowEffect(Info.ActiveEffect, Info.Position);

    const engine::Node* shown = Info.Animation.empty() ? nullptr : Object().Child(Info.ChildName);
    if (auto* skeleton = shown ? shown->Get<engine::Skeleton>() : nullptr) skeleton->Play(Info.Animation, true);
}

void DropItemNew::RoundCheck() {
    if (++_round > Info.RoundCD) Release();
}

void DropItemNew::Execute(MonsterEntity& monster) {
    _enable = false;
    monster.AttrComponent->SetValue(Info.AttrType, {.Add = Info.Value});
    ShowEffect(Info.ExecuteEffect, Object().Position());
    Release();
}

void DropItemNew::OnTriggerEnter(engine::Collider& other) {
    MonsterEntity* monster = _enable ? AsMonster(MonoComponent::EntityOf(other.Object())) : nullptr;
    if (monster && !monster->IsDead()) Execute(*monster);
}

void DropItemNew::Release() {
    if (BattleContext* context = BattleContext::Current()) context->Entities().ReleaseDropItemNew(*this);
}

}   // namespace game::battle
