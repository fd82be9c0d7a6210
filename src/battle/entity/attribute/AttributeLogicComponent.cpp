/*
 * Turns RecoverValue into a regular heal and switches the effects of attributes on and off.
 * AttributeComponent::SetValue calls CheckAttrChange, which works out the amount and starts or
 * stops the timer. OnFixedUpdate counts the time and heals through BloodReturn, whose HP write
 * passes through SetValue again.
 */
#include "battle/entity/attribute/AttributeLogicComponent.h"

#include "battle/entity/CombatEntity.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"

#include <cmath>

namespace game::battle {

void AttributeLogicComponent::CheckAttrChange(AttrType type, int effectId, float oldValue, float newValue) {
    if (type == AttrType::RecoverValue && IsCanReLive) CheckReliveAttr(engine::ToInt(newValue));
    if (effectId > 0 && oldValue != newValue) Entity->SetAttributeEffectState(type, newValue != 0, effectId);
}

void AttributeLogicComponent::CheckReliveAttr(int recoverValue) {
    if (recoverValue >= 1) {
        const float maxHP = Entity->AttrComponent->GetValueF(AttrType::MaxHP);
        // A RecoverValue of 100 with a MaxHP of 550 gives 5.5, so 5 life per heal; a result below
        // 1 stops the timer.
        _rebirthValue = engine::ToInt(std::floor(maxHP * float(recoverValue) / 10000.f));
    }
    // A timer that runs already is not restarted, or frequent writes would keep putting off the
    // next heal.
    if (recoverValue < 1 || _rebirthValue < 1)
        SetReliveState(false);
    else if (!_isStartReliveTime && Entity->Type != EntityType::Summon)
        SetReliveState(true);
}

void AttributeLogicComponent::SetReliveState(bool isStartTimer) {
    _isStartReliveTime = isStartTimer;
    _dealtTime = 0;
}

void AttributeLogicComponent::OnFixedUpdate() {
    if (!_isStartReliveTime) return;
    _dealtTime += engine::Clock::FixedDt;
    if (_dealtTime < _rebirthTime) return;
    _dealtTime = 0;
    StartReliveTimer();
}

void AttributeLogicComponent::StartReliveTimer() {
    if (_rebirthValue == 0) return engine::Log(engine::LogLevel::Log, "再生值为0，不能回血!");
    // The state machine notices a death only some ticks later, and a heal in between would undo it.
    if (IsCanReLive && !Entity->IsDead()) Entity->AttrComponent->BloodReturn(_rebirthValue);
}

}   // namespace game::battle
