/*
 * Shows the aim marker and the shields of an entity. Each is looked for in the cached reference,
 * then among the children of its parent by name, and is created if neither has it. The marker is
 * one object for all entities: it moves between the manager's show and hide roots and follows its
 * target from frame to frame. Shields stay below their entity's parent node and are switched on
 * and off there.
 */
#include "battle/effect/EffectHelper.h"

#include "battle/core/AssetCacheManager.h"
#include "battle/effect/EffectManager.h"
#include "engine/core/Log.h"
#include "engine/render/Particles.h"
#include "framework/extension/SceneObject_Extension.h"

namespace game::battle {
namespace {

using engine::Node;

constexpr std::string_view aimName = "miaozhun2";

EffectFllowHelper* FindHelper(const Node* parent, std::string_view name) {
    const Node* child = parent ? parent->Child(name) : nullptr;
    return child ? child->Get<EffectFllowHelper>() : nullptr;
}

EffectFllowHelper* CreateHelper(std::string_view path, Node* parent, std::string_view name) {
    AssetCacheManager* assets = AssetCacheManager::Ins();
    const auto* asset = assets ? assets->GetAssets<engine::Template>(path) : nullptr;
    if (!asset) {
        // Logs the last part of the path. Without a slash rfind gives npos, and adding 1 wraps to
        // 0, so the whole path is logged.
        engine::Log(engine::LogLevel::Error, "未找到特效: ", path.substr(path.rfind('/') + 1));
        return nullptr;
    }
    Node& object = *Instantiate(asset, parent);
    // FindHelper searches by this name; without it every entity would create a marker of its own.
    object.SetName(name);
    return &object.GetOrAdd<EffectFllowHelper>();
}

}   // namespace

void EffectFllowHelper::SetParent(Node* parent) { ResetParent(Object(), parent); }

void EffectFllowHelper::SetFllow(Node* target) {
    _fllowTarget = target;
    const EffectManager* effects = EffectManager::Ins();
    // Losing the target also parks the object under the hide root. Without a manager it stays
    // where it is.
    if (!target && effects) SetParent(effects->HideRoot());
}

void EffectFllowHelper::DoRelease() {
    if (_fllowTarget) SetFllow(nullptr);
}

void EffectFllowHelper::Replay() {
    if (auto* particles = Object().Get<engine::Particles>()) particles->Restart();
}

void EffectFllowHelper::OnFrame() {
    // Copies the position alone, so the effect neither turns nor scales with its target.
    if (_fllowTarget) Object().SetPosition(_fllowTarget->Position());
}

void EffectHelper::ShowAimEffect(bool isShow) {
    const EffectManager* effects = EffectManager::Ins();
    if (!effects) return;
    if (isShow) {
        // The show root comes first, because the marker is there while another entity has it.
        // After that it may be parked under the hide root.
        if (!_aimEffect) _aimEffect = FindHelper(effects->ShowRoot(), aimName);
        if (!_aimEffect) _aimEffect = FindHelper(effects->HideRoot(), aimName);
        if (!_aimEffect) _aimEffect = CreateHelper("XGame/Effects/Battle/miaozhun2", effects->ShowRoot(), aimName);
    }
    if (!_aimEffect) return;
    if (isShow) {
        // A marker found under the hide root has to be brought back. Setting the target next takes
        // it from the entity it followed before.
        _aimEffect->SetParent(effects->ShowRoot());
        _aimEffect->SetFllow(&AimPoint());
        _aimEffect->Replay();
    } else {
        _aimEffect->SetFllow(nullptr);
    }
    _aimEffect->Object().SetLocalScale(0.5f);
}

void EffectHelper::ShowShieldEffect(bool isShow, float scale) {
    ShowShield(_shieldEffect, "ShieldEffect", isShow, scale);
}

void EffectHelper::ShowShieldNumEffect(bool isShow, float scale) {
    ShowShield(_shieldNumEffect, "shieldNumEffect", isShow, scale);
}

void EffectHelper::OnRelease() {
    // The cached reference may be to a marker that has since moved on to another entity, so it is
    // parked only while it still follows this one.
    if (_aimEffect && _aimEffect->IsFollowing(AimPoint())) _aimEffect->DoRelease();
    _aimEffect = nullptr;
}

void EffectHelper::ShowShield(engine::Ref<EffectFllowHelper>& shield, std::string_view name, bool isShow, float scale) {
    Node& parent = GOShieldParent ? *GOShieldParent : Object();
    // Only showing looks for a shield or creates one. Hiding one that was never shown ends at the
    // null check below.
    if (isShow && !shield) shield = FindHelper(&parent, name);
    if (isShow && !shield) shield = CreateHelper("XGame/Effects/Effect_New/hudun_01", &parent, name);
    if (!shield) return;
    Node& object = shield->Object();
    if (isShow) object.SetLocalScale(parent.LocalScale() * scale);
    auto* particles = object.Get<engine::Particles>();
    if (!particles) return engine::Log(engine::LogLevel::Log, "护盾特效引用丢失:", Object().Name());
    object.SetShown(isShow);
    isShow ? particles->Play() : particles->Stop();
}

}   // namespace game::battle
