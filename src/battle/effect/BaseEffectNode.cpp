/*
 * Holds what the kinds of effect share: starting a play, measuring it and ending it. Play runs
 * AsyncPlay as a task of the node, which does nothing here until a kind overrides it, and Release
 * hands the node back to the EffectManager.
 */
#include "battle/effect/BaseEffectNode.h"

#include "battle/effect/EffectManager.h"
#include "engine/math/Numbers.h"
#include "framework/extension/SceneObject_Extension.h"
#include "framework/log/Debugger.h"
#include "tables/EffectCfg.h"

namespace game::battle {

void BaseEffectNode::Play(EffectArgs args) {
    if (_hasAsset) return Spawn(*this, AsyncPlay(std::move(args)));
    Release();
    // The arguments belong to this call and not to the node, so the callback can still run after
    // the release.
    const auto* flight = std::get_if<EffectFlight>(&args);
    if (flight && flight->OnArrival) flight->OnArrival();
}

void BaseEffectNode::Stop() {
    if (IsLoop()) Release();
}

engine::Task<> BaseEffectNode::AsyncPlay(EffectArgs) { co_return; }

// Seconds become milliseconds: 1.5 gives 1500.
void BaseEffectNode::CalEffectDuration() { Duration = engine::ToInt(GetDuration(Object()) * 1000.f); }

bool BaseEffectNode::IsLoop() const { return EftCfg && EftCfg->IsLoop == 1; }

bool BaseEffectNode::CheckDuration() const {
    if (Duration >= 0) return true;
    Debugger::LogError(LogKey::LE, "ID:", Cid, " 特效配置不循环但获取特效持续时间为负数");
    return false;
}

void BaseEffectNode::Release() {
    if (EffectManager* effects = EffectManager::Ins()) effects->ReleaseEffect(this);
}

}   // namespace game::battle
