/*
 * Works out an entity's speed from its attributes and tells others when it stops or starts. The
 * base speed is cached and renewed at each Speed event, while slowing and the states that hold the
 * entity are read afresh in GetSpeed. Whatever may change the answer of CanMove has to end in
 * OnCanMoveChange, which compares it with PreCanMove and so announces a change once.
 */
#include "battle/entity/move/MoveComponent.h"

#include "battle/entity/CombatEntity.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/entity/buff/BuffComponent.h"
#include "engine/core/value/Value.h"
#include "framework/ZaveDedi.h"

#include <cmath>

namespace game::battle {

void MoveComponent::OnInit() {
    _speedChanged = ZaveDedi::StrEventMgr().Add(AttributeComponent::ChangeEvent(Entity->InsID, AttrType::Speed),
                                                [this](const engine::Args&) { AttributeChangeSpeed(); });
    AttributeChangeSpeed();
}

void MoveComponent::AttributeChangeSpeed() { _speed = float(Entity->GetAttValue(AttrType::Speed)) / 10000.f; }

bool MoveComponent::CanMove() const {
    using enum AttrType;
    if (!Enabled || !GameStatePlaying || IsRepel) return false;
    for (const AttrType state : {Lock, Frozen, Dizziness, CobwebBinding, Petrochemical})
        if (Entity->GetAttValue(state) > 0) return false;
    return true;
}

float MoveComponent::GetSpeed() const {
    if (!CanMove()) return 0;
    // Both slowdowns are in ten-thousandths and add up before they are applied: 3000 and 2000
    // leave half of the speed. From 10000 on the factor stays 0, so slowing can't turn the entity
    // backwards.
    return _speed * std::max(1 - (float(GetSlowDownAttribute()) + float(GetHPDownRateNum())) / 10000.f, 0.f);
}

int MoveComponent::GetSlowDownAttribute() const {
    const float resist = float(Entity->GetAttValue(AttrType::SlowDownResist)) / 10000.f;
    return engine::ToInt(std::floor((1 - resist) * float(Entity->GetAttValue(AttrType::SlowDown))));
}

int MoveComponent::GetHPDownRateNum() const {
    const int rate = Entity->GetAttValue(AttrType::HPSlowDownRate);
    if (rate < 1) return 0;
    const int maxHP = Entity->GetAttValue(AttrType::MaxHP);
    if (maxHP < 1) return 0;
    const float lost = float(maxHP - Entity->GetAttValue(AttrType::HP)) / float(maxHP);
    // One stack for each 5% of HP lost, up to the cap: with 60 of 100 HP left, a rate of 200 and a
    // cap of 5, 8 stacks become 5 and the result is 1000, a tenth of the speed.
    const int stacks = std::min(engine::ToInt(lost * 100.f / 5.f), Entity->GetAttValue(AttrType::HPSlowDownRateCount));
    return engine::ClampToInt(int64_t(rate) * stacks);
}

void MoveComponent::SetRepel(bool isRepel) {
    if (std::exchange(IsRepel, isRepel) != isRepel) OnCanMoveChange();
}

void MoveComponent::OnMoveAttrChanged(float oldValue, float curValue) {
    if ((oldValue == 0) != (curValue == 0)) OnCanMoveChange();
}

void MoveComponent::OnCanMoveChange() {
    const bool canMove = CanMove();
    if (std::exchange(PreCanMove, canMove) == canMove) return;
    if (canMove)
        SkillConditionLogic::Ins().OnMonsterStartMove(Entity);
    else
        Entity->BuffComponent->CheckRemove(EBuffRemoveType::MonsterExitState, 0, 0);
    ZaveDedi::StrEventMgr().Notify(AttributeComponent::ChangeEvent(Entity->InsID, AttrType::Speed),
                                   {int(AttrType::Speed)});
}

}   // namespace game::battle
