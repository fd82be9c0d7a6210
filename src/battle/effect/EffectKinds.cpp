/*
 * Runs each kind of effect as a coroutine. AsyncPlay reads the alternative of EffectArgs that its
 * kind needs, places the node before showing it, waits, and calls Release to end the play. Plays
 * that loop return without Release, so they last until someone else releases them. Waits that take
 * FxToken share one cancel token with the other battle effects. ShareLink is the component behind
 * LineEffect and keeps both ends of the line on their targets.
 */
#include "battle/effect/EffectKinds.h"

#include "battle/core/CancelTokenManager.h"
#include "battle/core/XCommonTools.h"
#include "battle/effect/EffectManager.h"
#include "engine/core/Clock.h"
#include "engine/core/Recycling.h"
#include "engine/math/Numbers.h"
#include "engine/render/LineRenderer.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"
#include "framework/log/Debugger.h"

namespace game::battle {
namespace {

using engine::LogLevel;
using engine::Node;
using engine::Ref;
using engine::Task;
using engine::Vector3;

engine::CancelToken FxToken() { return CancelTokenManager::Ins().Get(CancelTokenType::FX); }

// The root is made on the first effect that follows this target and found by name afterwards. Its
// direction is therefore set here only once, on creation.
Node& FollowRootOf(Node& target) {
    constexpr std::string_view name = "FollowEffectRoot";
    if (Node* root = target.Child(name)) return *root;
    Node& root = engine::Scene::Create(name, &target);
    XCommonTools::UpdateFollowEffectRootDir(&target);
    return root;
}

// The player's own half matters most, so what happens beyond the channel is fainter.
void QuietenOnOpponentHalf(Node& effect) {
    // An effect at y 2 gets alpha 0.6, one at exactly 0.9 keeps 1. The 1 has to be written too,
    // because a pooled node may still carry 0.6 from its last play.
    constexpr float channelEdgeY = 0.9f, quietAlpha = 0.6f;
    if (auto* group = effect.Get<engine::SortingGroup>())
        group->Alpha = effect.Position().y > channelEdgeY ? quietAlpha : 1;
}

}   // namespace

Task<> TargetEffect::AsyncPlay(EffectArgs args) {
    Vector3 position;
    if (const auto* point = std::get_if<Vector3>(&args)) {
        position = *point;
    } else if (const auto* object = std::get_if<Ref<Node>>(&args)) {
        // An object that has gone by now is no error: the position keeps its default, as it does
        // when no argument is given.
        if (*object) position = (*object)->Position();
    } else if (!std::holds_alternative<std::monostate>(args)) {
        engine::Log(LogLevel::Error, "LE", "特效参数错误");
        co_return Release();
    }
    Object().SetPosition(position);
    // Reads the position, so it must come after SetPosition.
    QuietenOnOpponentHalf(Object());
    Object().SetShown(true);
    if (IsLoop() || !CheckDuration()) co_return;
    co_await engine::Delay(Duration, FxToken());
    Release();
}

Task<> MulTargetEffect::AsyncPlay(EffectArgs) {
    if (IsLoop()) co_return;
    if (!CheckDuration()) co_return Release();
    co_await engine::Delay(Duration);
    Release();
}

Task<> FollowEffect::AsyncPlay(EffectArgs args) {
    const auto* target = std::get_if<Ref<Node>>(&args);
    // Only a wrong kind of argument is logged. An object that was passed but no longer exists ends
    // the play silently on the next line.
    if (!target) Debugger::LogError(LogKey::LE, "ID:", Cid, " 特效配置为跟随对象但没有传入对象");
    if (!target || !*target) co_return Release();
    Object().SetParent(&FollowRootOf(**target), false);
    // The node comes from the pool with the offset of its last use, so it is put back on the
    // root's origin.
    Object().SetLocalPosition({});
    Object().SetShown(true);
    if (IsLoop()) co_return;
    if (!CheckDuration()) co_return Release();
    co_await engine::Delay(Duration, FxToken());
    Release();
}

Task<> ThunderEffect::AsyncPlay(EffectArgs args) {
    const auto* ends = std::get_if<EffectBolt>(&args);
    engine::RecycledVector<engine::LightningBolt*> bolts;
    Object().ForEachBelow<engine::LightningBolt>([&](engine::LightningBolt& bolt) { bolts.push_back(&bolt); });
    if (!ends || bolts.empty()) co_return Release();
    Object().SetLocalPosition({});
    // Each bolt strikes for its own duration, but the play ends with the first bolt found: a
    // Duration of 0.5 there waits 500 ms, however long the others are.
    for (engine::LightningBolt* bolt : bolts) bolt->Strike(ends->Start, ends->End, bolt->Duration);
    Object().SetShown(true);
    co_await engine::Quiet(engine::Delay(engine::ToInt(bolts.front()->Duration * 1000.f), FxToken()));
    Release();
}

Task<> LineEffect::AsyncPlay(EffectArgs args) {
    const auto* line = std::get_if<EffectLine>(&args);
    if (!line) co_return;
    Object().SetShown(true);
    // A reused node may already have its ShareLink, and a second one must not be added. Nothing is
    // awaited here, so the line stays until it is released.
    Object().GetOrAdd<ShareLink>().SetTarget(line->First, line->Second);
}

Task<> MoveTowardsEffect::AsyncPlay(EffectArgs args) {
    const auto* flight = std::get_if<EffectFlight>(&args);
    if (!flight) {
        engine::Log(LogLevel::Error, "对目标移动的特效参数不足 EffectID : ", Cid);
        co_return Release();
    }
    Object().SetPosition(flight->Start);
    Object().SetShown(true);
    // The hit point is read anew each frame, so the path bends towards a moving target. If the
    // target dies or its life ends, the play stops without OnArrival. With Seconds at 0 or less
    // the loop is skipped and arrival follows at once.
    for (float timer = 0; timer < flight->Seconds;) {
        timer += engine::Clock::Dt();
        if (!flight->Target || flight->Target->IsTargetDead()) co_return Release();
        Object().SetPosition(Lerp(flight->Start, flight->Target->TargetHitPoint(), timer / flight->Seconds));
        co_await engine::NextFrame();
    }
    // OnArrival may itself release this effect. The reference is then empty, and the second
    // Release is skipped.
    const EffectRef play = this;
    if (flight->OnArrival) flight->OnArrival();
    if (play) Release();
}

void ShareLink::SetTarget(EffectTargetRef first, EffectTargetRef second) {
    _targets[0] = first;
    _targets[1] = second;
    // Places the ends at once, so that the line isn't seen at the points of its last use.
    OnLate();
}

void ShareLink::OnCreated() {
    _line = Object().Get<engine::LineRenderer>();
    if (_line) _line->SetPointCount(2);
    _ends[0] = Object().Child("Effect1");
    _ends[1] = Object().Child("Effect2");
}

void ShareLink::OnLate() {
    for (int end = 0; end < 2; ++end) {
        const EffectTarget* target = _targets[end].Get();
        // An end whose target is gone stays where it was last put, while the other end keeps
        // following.
        if (!target) continue;
        const Node* body = target->TargetObject();
        if (body && _ends[end]) _ends[end]->SetPosition(body->Position());
        if (_line) _line->SetPoint(end, target->TargetHitPoint());
    }
}

}   // namespace game::battle
