/*
 * Turns the arrival of a flying effect into a collision with the first target. The task ends once
 * the flight is launched, so the hit comes later, from the effect's callback.
 */
#include "battle/skill/kinds/ProjectileSkill.h"

#include "battle/core/CancelTokenManager.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/CombatEntity.h"
#include "engine/scene/Node.h"
#include "engine/tween/NodeTweens.h"

namespace game::battle {

namespace {

constexpr float riseSeconds = 0.5f, hoverMs = 500, unitsPerSecond = 3;

}   // namespace

engine::Task<> ProjectileSkill::Execute() {
    const EntityRef target = FirstSkillTarget();
    if (!target) co_return;
    PlayEnemyAnimation();

    const EffectRef effect = EffectManager::Ins()->GetEffect(FirstSkillEffect());
    const engine::Vector3 start = Owner->AtkPoint() + engine::Vector3{0, 1, 0};
    if (engine::Node* object = effect->Eobj()) {
        object->SetPosition(Owner->AtkPoint());
        object->SetShown(true);
        engine::TweenPosition(*object, start, riseSeconds);
    }
    // 0.5 * 1000 + 500 = 1000 ms, the rise and then the hover. Effect, target and owner can go
    // meanwhile, hence the checks below.
    co_await engine::Delay(riseSeconds * 1000 + hoverMs, TokenOf(CancelTokenType::Skill));
    if (!effect || !target || !IsOwnerPresent()) {
        EffectManager::Ins()->ReleaseEffect(effect);
        co_return;
    }

    // The shared pointer keeps the skill alive until the effect arrives.
    const auto hit = [skill = shared_from_this(), target] {
        if (target && skill->IsOwnerPresent()) skill->OnCollisionEnter(*skill->Owner, *target);
    };
    // Measured from the hover point: 6 units take 2 s.
    const float seconds = Distance(start, target->Position()) / unitsPerSecond;
    effect->Play(EffectFlight{start, *target, seconds, engine::RecycledCapture(hit)});
}

}   // namespace game::battle
