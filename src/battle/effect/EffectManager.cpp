/*
 * Hands out pooled effect nodes by id, and passes hit results on as floating texts, hit animations
 * and blood bar updates. ShowEffect takes a node through GetEffect and plays it; ReleaseEffect
 * returns it to the pool. An EffectRef stands for one play and is empty once that play is over,
 * which makes late releases harmless. Share links are kept in one chain for each side, and
 * dissolving works directly on the materials of a body.
 */
#include "battle/effect/EffectManager.h"

#include "battle/core/CancelTokenManager.h"
#include "battle/effect/DamageTextManager.h"
#include "battle/effect/EffectFactory.h"
#include "battle/effect/FlashEffect.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "framework/language/LanguageManager.h"

namespace game::battle {
namespace {

using engine::Node;
using engine::Scene;
using engine::Task;

constexpr int bossDieEffectId = 185;
constexpr double dissolveSeconds = 1.3;

// A template, so that numbers and strings reach the matching ShowDmgText. Callers may pass a null
// target, and nothing is shown while there is no DamageTextManager.
template <class Text>
void ShowText(const EffectTarget* target, Text text, DamageTxtType type) {
    DamageTextManager* texts = DamageTextManager::Ins();
    if (target && texts) texts->ShowDmgText(*target, std::move(text), type);
}

void ShowWord(const EffectTarget& target, std::string_view key, DamageTxtType type) {
    ShowText(&target, std::string(LanguageManager::Ins().GetString(key)), type);
}

// The named hurt types show a word and ignore the amount; which roles get that word differs by
// case. Everything else shows the number: -30 with Crit appears as Crit, -30 otherwise as Normal,
// 30 as Hemophagia, and 0 shows nothing.
void ShowHitText(const EffectTarget& target, int damage, EHurtType hurtType) {
    const EffectTarget::Role role = target.TargetRole();
    switch (hurtType) {
        case EHurtType::Seckill:
            return ShowWord(target, "Tips_skill_4", DamageTxtType::Seckill);
        case EHurtType::ShieldNumb:
            return ShowWord(target, "Tips_skill_1", DamageTxtType::ShieldHP);
        case EHurtType::Unbeatable:
            if (role != EffectTarget::Role::Hero) ShowWord(target, "Tips_skill_3", DamageTxtType::ShieldHP);
            return;
        case EHurtType::ShieldHP:
            if (role == EffectTarget::Role::Monster) ShowWord(target, "Tips_skill_2", DamageTxtType::ShieldHP);
            return;
        case EHurtType::AtkSpeed:
        case EHurtType::CritRate:
            // The amount comes in hundredths here: 1200 is shown as 12.
            return ShowText(&target, engine::RoundEven(float(damage) * 0.01f),
                            hurtType == EHurtType::AtkSpeed ? DamageTxtType::AtkSpeed : DamageTxtType::CritRate);
        default:
            if (damage > 0) ShowText(&target, damage, DamageTxtType::Hemophagia);
            if (damage < 0)
                ShowText(&target, damage, hurtType == EHurtType::Crit ? DamageTxtType::Crit : DamageTxtType::Normal);
    }
}

void SetDissolve(const EffectTargetRef& entity, bool isOn, float progress) {
    Node* object = entity ? entity->TargetObject() : nullptr;
    if (!object) return;
    for (engine::Renderer* body : BodyRenderers(*object)) {
        body->MaterialAt().SetFloat("_DissolveEffect", isOn);
        body->MaterialAt().SetFloat("_Clip", progress);
    }
}

// Takes the reference by value, because it must outlive the caller during the wait. If the effect
// was released meanwhile, the reference is empty and nothing happens. The manager is looked up
// again afterwards, as it may be gone by then.
Task<> ReleaseLater(EffectRef effect, int ms) {
    co_await engine::Delay(ms, CancelTokenManager::Ins().Get(CancelTokenType::FX));
    if (EffectManager* effects = EffectManager::Ins()) effects->ReleaseEffect(effect);
}

}   // namespace

// The order of the members matters: _showRoot and _hideRoot are created below _root, and _pool
// needs _hideRoot as its parking node.
EffectManager::EffectManager()
    : SharedManager(XManagerPriority::EffectManager, "EffectManager"),
      _root(Scene::FindOrCreate(EFTROOTNAME)),
      _showRoot(Scene::FindOrCreate(SHOWROOT, _root.Get())),
      _hideRoot(Scene::FindOrCreate(HIDEROOT, _root.Get())),
      _pool("Effect_Multiple_Pool", _hideRoot.Get()) {
    // Keeps whatever is parked here far away from the battlefield.
    _hideRoot->SetPosition({1200, 1200, 1200});
}

void EffectManager::Dispose() { _pool.DestroyParked(); }

// The pool tells kinds apart by address, so each id needs one address that never changes. Elements
// of an unordered_set stay in place when it grows, and inserting a known id returns the element
// already there. Ids must not be erased from _cids while the pool holds nodes of their kind.
BaseEffectNode& EffectManager::GetEffect(int cid) {
    const auto create = [cid](Node& parking) -> Node& { return EffectFactory::GenEffect(cid, parking).Object(); };
    return *_pool.Get(&*_cids.insert(cid).first, create, _showRoot.Get()).Get<BaseEffectNode>();
}

EffectRef EffectManager::ShowEffect(int cid, EffectArgs args) {
    // Taken before Play, which may end the effect at once; the reference is then already empty
    // when it is returned.
    const EffectRef effect = GetEffect(cid);
    effect->Play(std::move(args));
    return effect;
}

void EffectManager::ReleaseEffect(const EffectRef& effect) {
    if (effect) ReleaseEffect(effect.Get());
}

// A raw pointer can't tell one play from the next, so code that holds an effect for longer should
// keep an EffectRef. The check for use makes a second release of a parked node do nothing.
void EffectManager::ReleaseEffect(BaseEffectNode* effect) {
    if (!effect) return engine::Log(engine::LogLevel::Error, "传入特效为空！");
    if (NodePool::IsInUse(effect->Object())) NodePool::Release(effect->Object());
}

void EffectManager::ShowDamage(EffectTarget* target, int damage, EHurtType hurtType) {
    if (!target) return;
    ShowHitText(*target, damage, hurtType);
    // Depends on neither the amount nor the hurt type, so a living monster also plays it when
    // healed or shielded.
    if (target->TargetRole() == EffectTarget::Role::Monster && !target->IsTargetDead()) target->PlayHitAnimation();
    UpdateUI(*target);
}

void EffectManager::ShowHemophagia(EffectTarget* target, int hemophagia) {
    // Unlike in ShowDamage, an amount of 0 is still shown, as Normal.
    ShowText(target, hemophagia, hemophagia > 0 ? DamageTxtType::Hemophagia : DamageTxtType::Normal);
}

void EffectManager::ShowMiss(EffectTarget* target) { ShowText(target, std::string("Miss"), DamageTxtType::Miss); }

void EffectManager::ShowParrotEnergy(EffectTarget* target, int energy) {
    ShowText(target, "+" + std::to_string(energy), DamageTxtType::ParrotEnergy);
}

void EffectManager::UpdateUI(EffectTarget& entity) {
    if (!entity.IsTargetDead()) entity.UpdateBloodBar();
}

void EffectManager::AddShareLink(EffectTarget& entity, int effectID) { ChainOf(entity).Add(*this, entity, effectID); }

void EffectManager::RemoveShareLink(EffectTarget& entity) { ChainOf(entity).Remove(*this, entity); }

void EffectManager::ClearShareEffect() {
    ClearShareEffect(ECamp::Player);
    ClearShareEffect(ECamp::Opponent);
}

void EffectManager::ClearShareEffect(ECamp camp) {
    (camp == ECamp::Player ? _shareListPlayer : _shareListOpponent).Clear(*this);
}

void EffectManager::ShowBossDieEffect(engine::Vector3 pos) {
    if (const EffectRef effect = ShowEffect(bossDieEffectId, pos)) Spawn(*effect, ReleaseLater(effect, 2000));
}

// The loop ends by game time, while the progress runs on unscaled time and is capped at 1. At half
// speed the body reaches 1 after 1.3 real seconds and stays there until the loop ends. Afterwards
// the effect is switched off and the progress set back to 0. If the entity's life ends on the way,
// the remaining steps change nothing.
Task<> EffectManager::Dissolve(EffectTargetRef entity) {
    using engine::Clock;
    const double startedAt = Clock::UnscaledTime(), endsAt = Clock::Time() + dissolveSeconds;
    while (Clock::Time() < endsAt) {
        SetDissolve(entity, true, float(std::min(1.0, (Clock::UnscaledTime() - startedAt) / dissolveSeconds)));
        co_await engine::NextFrame();
    }
    SetDissolve(entity, false, 0);
    co_await engine::NextFrame();
}

Task<> EffectManager::ResetDissolve(EffectTargetRef entity) {
    SetDissolve(entity, false, 0);
    co_await engine::NextFrame();
}

// The side is asked at each call, so an entity must report the same side when its link is removed
// as when it was added.
ShareChain& EffectManager::ChainOf(const EffectTarget& entity) {
    return entity.IsOnPlayerSide() ? _shareListPlayer : _shareListOpponent;
}

}   // namespace game::battle
