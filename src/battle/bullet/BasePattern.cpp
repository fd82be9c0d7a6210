/*
 * Keeps a pattern's emitters in the wanted number and fires them in volleys. DoFire turns the
 * pattern toward its anchor and starts Volley as a task, which hands out targets, switches the
 * fire scripts on one after another and later switches them all off. setEmitters moves emitters
 * between the live and the cached list and copies the template when the cache runs out. Changes
 * that disturb the arrangement clear _isLaidOut.
 */
#include "battle/bullet/Automators.h"
#include "battle/bullet/FireBase.h"
#include "battle/bullet/SpreadPattern.h"
#include "battle/core/AssetCacheManager.h"
#include "battle/core/CancelTokenManager.h"
#include "battle/core/PathConfig.h"
#include "battle/entity/CombatEntity.h"
#include "engine/core/task/Wait.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"

namespace game::battle {

using engine::Node;
using engine::Scene;
using engine::SpriteRenderer;

namespace {

int sortOrder = BasePattern::FirstSortOrder;   // of the newest emitter's indicator

// The component is sought on the emitter's first child, not on the emitter itself. An emitter that
// is null or has no child gives null.
template <class T>
T* OnPointOf(const Node* emitter) {
    const Node* point = emitter && emitter->ChildCount() > 0 ? emitter->ChildAt(0) : nullptr;
    return point ? point->Get<T>() : nullptr;
}

// Needs a list that isn't empty. An emitter that has been destroyed is dropped from `from` without
// reaching `to`, so the loops in setEmitters still make progress.
void Move(std::vector<engine::Ref<Node>>& from, std::vector<engine::Ref<Node>>& to, bool isShown) {
    if (Node* emitter = from.back().Get()) {
        emitter->SetName(isShown ? "Emitter(Clone)" : "Emitter(Cached)");
        emitter->SetShown(isShown);
        to.push_back(emitter);
    }
    from.pop_back();
}

}   // namespace

void BasePattern::DoFire(EntityList targets, std::optional<engine::Vector3> anchorPosition, bool isOnePerTarget) {
    // Without an anchor the first target's hit point serves; with neither, the pattern keeps its
    // rotation. This comes before the list is moved into the task.
    if (!anchorPosition && !targets.empty() && targets[0] && targets[0]->EntityObj)
        anchorPosition = targets[0]->HitPoint();
    if (anchorPosition) TurnToward(*anchorPosition);
    Spawn(*this, Volley(std::move(targets), isOnePerTarget));
}

void BasePattern::StopFiring() {
    // The tasks end first, so that a waiting volley can't switch a script on again after the loop.
    EndTasks();
    for (const engine::Ref<FireBase>& script : FireScripts)
        if (script) script->DoFire(false);
}

bool BasePattern::CancelAutoFire() {
    const bool wasSet = TriggerAutoFire || _isTriggerDelayed;
    // The delayed task may still be waiting, but it raises the trigger only if it finds
    // _isTriggerDelayed set.
    TriggerAutoFire = _isTriggerDelayed = false;
    return wasSet;
}

void BasePattern::OnCreated() {
    _initRotation = Object().WorldRotation();
    for (Node& emitter : Object().Children()) {
        // Holds the scripts of hidden emitters too, and null for an emitter without one, so users
        // of the list must check each entry.
        FireScripts.push_back(OnPointOf<FireBase>(&emitter));
        (emitter.Shown() ? Emitters : EmittersCached).push_back(emitter);
        if (auto* indicator = OnPointOf<SpriteRenderer>(&emitter); indicator && indicator->Object().Name() == "Point")
            indicator->SetEnabled(pointDisplay == PointDisplayType::Always);
    }
    if (TriggerAutoFire && TriggerDelay > 0) {
        TriggerAutoFire = false;
        _isTriggerDelayed = true;
        // The |= keeps a trigger that was set during the wait, and the exchange makes a cancelled
        // delay do nothing.
        const auto raise = [this] { TriggerAutoFire |= std::exchange(_isTriggerDelayed, false); };
        Spawn(*this, CoroutineExt::WaitForFramesDo(float(TriggerDelay), raise));
    }
}

void BasePattern::OnFirst() {
    if (!Master) return;
    for (BasePattern* child : Object().AllBelow<BasePattern>()) {
        // The search can return this pattern too, which mustn't become its own child. The settings
        // are copied once here; CommandChildren passes on the trigger.
        if (child == this) continue;
        child->FireCommand = FireCommand;
        child->CommandKey = CommandKey;
        child->AutoHoldDuration = AutoHoldDuration;
        _childControllers.push_back(child);
    }
}

void BasePattern::ApplyParentRotation() {
    Node* grandparent = Grandparent();
    // A grandparent with a FireBase of its own isn't turned. The warning comes only if a rotation
    // was actually asked for.
    if (grandparent && !grandparent->Get<FireBase>())
        grandparent->SetLocalRotation(engine::Rotation::AboutZ(ParentRotation));
    else if (ParentRotation != 0)
        Utilities::Warn("Can't rotate parent rotation. It's controlled by a different controller or null.",
                        {&Object(), grandparent});
}

void BasePattern::clearEmitterCache() {
    if (EmittersCached.empty()) return Utilities::Warn("No cached Emitters found.", {&Object(), Grandparent()});
    for (const engine::Ref<Node>& emitter : std::exchange(EmittersCached, {})) Scene::DestroyNow(emitter.Get());
    // The references to the scripts just destroyed now compare equal to null, so this must follow
    // the loop. Entries of emitters that had no script go as well.
    std::erase(FireScripts, nullptr);
    sortOrder = FirstSortOrder;
}

void BasePattern::cloneFirstEmitter() {
    // The first script is the source, so it must exist, and the loop below starts at 1.
    if (EmitterAmount < 2 || FireScripts.empty() || !FireScripts[0])
        return Utilities::Warn("Not enough Emitters to clone to (2 or more required).", {&Object(), Grandparent()});
    if (FreezeEdits)
        return Utilities::Warn(
            "Cannot clone while edits are frozen. Disable FreezeEdits temporarily in order to use clone procedure.",
            {&Object(), Grandparent()});
    for (size_t index = 1; index < FireScripts.size(); ++index)
        if (FireScripts[index]) FireScripts[index]->CopySettings(*FireScripts[0]);
    _isLaidOut = false;
}

void BasePattern::ResetEmitters() {
    for (const auto* list : {&Emitters, &EmittersCached})
        for (const engine::Ref<Node>& emitter : *list) Scene::DestroyNow(emitter.Get());
    Emitters.clear();
    EmittersCached.clear();
    FireScripts.clear();
    // Otherwise the next setEmitters would fill the list again.
    EmitterAmount = 0;
}

// The automator goes on the pattern's own object, where it looks for its SpreadPattern. Other type
// names give null.
AutomateBase* BasePattern::addAutomator(std::string_view type) {
    if (type == "Linear") return &Object().Add<AutomateLinear>();
    return type == "Stepped" ? &Object().Add<AutomateStepped>() : nullptr;
}

// Uses the cache before it copies: for five emitters with two live and one cached, one comes back
// and two are new. A negative amount counts as 0.
void BasePattern::setEmitters() {
    const auto wanted = size_t(std::max(EmitterAmount, 0));
    while (Emitters.size() > wanted) Move(Emitters, EmittersCached, false);
    while (Emitters.size() < wanted && !EmittersCached.empty()) Move(EmittersCached, Emitters, true);
    // AddEmitter returns false if the template can't be had, which keeps this loop from running
    // forever.
    while (Emitters.size() < wanted && AddEmitter()) {
    }
}

void BasePattern::ApplySpriteSettings() {
    if (sortLayer != _prevLayer) {
        for (const engine::Ref<Node>& emitter : Emitters)
            if (auto* indicator = OnPointOf<SpriteRenderer>(emitter.Get()))
                indicator->Layer = engine::NameOf(sortLayer);
        _prevLayer = sortLayer;
    }

    // An origin is applied once for each change. _prevOrigin is set only when there was a sprite,
    // so without one the next call tries again.
    const bool isNewOrigin = origin != AutoSetOrigin::Manual && origin != _prevOrigin;
    if (!isNewOrigin && !AutoRadiusToSprite) return;
    const SpriteRenderer* body = Grandparent() ? Grandparent()->Get<SpriteRenderer>() : nullptr;
    const bool hasSprite = body && body->Sprite;
    const engine::Bounds bounds = hasSprite ? body->Sprite->Bounds() : engine::Bounds();
    if (isNewOrigin && hasSprite) {
        // For a sprite from x = -1 to x = 3, Tip gives 3 and the other automatic origin the
        // centre, 1.
        Object().Parent()->SetLocalPosition({origin == AutoSetOrigin::Tip ? bounds.Max.x : bounds.Center().x, 0, 0});
        _prevOrigin = origin;
    }
    // A request for one time, cleared even if there is no sprite. A sprite of 4 by 2 gives a
    // radius of 2.
    if (!std::exchange(AutoRadiusToSprite, false)) return;
    if (hasSprite)
        SpreadRadius = std::max(bounds.Size().x, bounds.Size().y) / 2;
    else
        Utilities::Warn("Cant set radius to sprite as there is no parent sprite.", {&Object(), Grandparent()});
}

void BasePattern::CommandChildren() {
    // Passes on false as well as true, so a child's own trigger is overwritten at each call.
    for (const engine::Ref<BasePattern>& child : _childControllers)
        if (child) child->TriggerAutoFire = TriggerAutoFire;
}

engine::Task<> BasePattern::Volley(EntityList targets, bool isOnePerTarget) {
    size_t nextTarget = 0;
    EntityRef target;
    for (size_t index = 0; index < FireScripts.size(); ++index) {
        // A copy of the reference, because the script may be destroyed during the wait below; it
        // is checked again before it fires.
        const engine::Ref<FireBase> script = FireScripts[index];
        // A script that fails its roll takes no target, so the target goes to the next one that
        // passes.
        if (!script || !script->ChcekFireSuccessProbability()) continue;
        // With two targets and four scripts that pass, isOnePerTarget fires two. Otherwise the
        // third and fourth also aim at the second target, since `target` keeps its last value.
        if (isOnePerTarget && nextTarget == targets.size()) break;
        if (nextTarget < targets.size()) target = targets[nextTarget++];
        if (target && target->EntityObj) script->SetTarget(target.Get(), target->EntityObj.Get());
        // The wait comes before each shot, the first included. An interval below 1 fires them all
        // without a pause.
        if (NextBulletInterval >= 1) co_await engine::Delay(NextBulletInterval, TokenOf(CancelTokenType::Skill));
        if (script) script->DoFire(true);
    }
    const engine::CancelToken token = TokenOf(IsLaserBullet ? CancelTokenType::LaserSkill : CancelTokenType::Skill);
    // The time counts from the last script's start, and the loop after it switches off all
    // scripts, also those that were passed over.
    co_await engine::Quiet(engine::Delay(ShootDuation + PhysicsStepMs, token));
    for (const engine::Ref<FireBase>& script : FireScripts)
        if (script) script->DoFire(false);
}

void BasePattern::TurnToward(engine::Vector3 anchor) {
    // A frozen pattern turns only among the angles of its list. An anchor at 135 degrees, on the
    // left, takes the second entry and one at 45 the first; a single entry serves both sides.
    if (RotationFreeze && RotationList.empty()) return;
    float angle = engine::FullTurn(engine::AngleTo(Object().Position().Plane(), anchor.Plane()));
    if (RotationFreeze) angle = float(RotationList[RotationList.size() > 1 && angle > 90 && angle < 270 ? 1 : 0]);
    // Built on the rotation at creation and not on the present one, so that repeated turns don't
    // add up.
    Object().SetWorldRotation(engine::Rotation::AboutZ(angle) * _initRotation);
    _isLaidOut = false;   // the turn lasts only with FreezeEdits
}

bool BasePattern::AddEmitter() {
    const std::string path = "EmitterPrefabs/" + std::string(engine::NameOf(DefaultEmitter)) + "/Emitter";
    AssetCacheManager* assets = AssetCacheManager::Ins();
    const auto* asset = assets ? assets->GetAssets<engine::Template>(PathConfig::BattlePrefabPath(path)) : nullptr;
    if (!asset) return false;

    Node& emitter = Scene::Copy(*asset, &Object());
    emitter.SetLocalPosition({});
    if (auto* indicator = OnPointOf<SpriteRenderer>(&emitter)) {
        indicator->Layer = engine::NameOf(sortLayer);
        // The counter is shared by the patterns, so a new indicator lies 10 above the one added
        // before it, whichever pattern that belongs to.
        indicator->SortingOrder = sortOrder += 10;
    }
    Emitters.push_back(emitter);
    FireScripts.push_back(OnPointOf<FireBase>(&emitter));
    return true;
}

// The node two levels up carries the body's sprite and takes ParentRotation. It is null if either
// level is absent, so callers check it.
Node* BasePattern::Grandparent() const { return Object().Parent() ? Object().Parent()->Parent() : nullptr; }

}   // namespace game::battle
