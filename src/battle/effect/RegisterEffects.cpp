/*
 * Makes the effect components known to the engine's ComponentKinds, and binds four operation names
 * to methods of ArenaBossEffectComponent. A new component that is to be found there has to be
 * added to the list in RegisterEffects.
 */
#include "battle/effect/RegisterEffects.h"

#include "battle/effect/BattleFeedback.h"
#include "battle/effect/DamageScript.h"
#include "battle/effect/DynamicResolution.h"
#include "battle/effect/EffectHelper.h"
#include "battle/effect/EffectKinds.h"
#include "battle/effect/EffectScripts.h"
#include "battle/effect/FlashEffect.h"
#include "battle/effect/ParabolaLine.h"
#include "battle/effect/TipsDocker.h"
#include "engine/scene/ComponentKinds.h"

namespace game::battle {
namespace {

using engine::ComponentKinds;

// Calls Add once for each type, in the order listed.
template <class... Components>
void AddComponents() {
    (ComponentKinds::Add<Components>(), ...);
}

}   // namespace

void RegisterEffects() {
    AddComponents<ArenaBossEffectComponent, BattleEffectComponent, DamageScript, DynamicResolution, DynamicResolutionGL,
                  FPSTool, EffectFllowHelper, EffectHelper, FlagEffect, FlashEffect, LightFollow, LightScale,
                  ParabolaLine, Rotate, ShareLink, SpriteFlash, StaticLaser, TextMeshLabel, TipsDocker, UVscroll>();
    // The string is the registered name, so renaming the method doesn't change it; whoever uses
    // the operation depends on the string.
    ComponentKinds::AddOperation("Born", &ArenaBossEffectComponent::Born);
    ComponentKinds::AddOperation("OnSkill", &ArenaBossEffectComponent::OnSkill);
    ComponentKinds::AddOperation("OnSkill2", &ArenaBossEffectComponent::OnSkill2);
    ComponentKinds::AddOperation("Shake", &ArenaBossEffectComponent::Shake);
}

}   // namespace game::battle
