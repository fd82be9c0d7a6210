#pragma once

#include "battle/effect/EffectTarget.h"
#include "battle/entity/Entity.h"
#include "battle/entity/EntityRef.h"
#include "battle/entity/attribute/AttrType.h"
#include "engine/core/Recycling.h"
#include "engine/math/Vector.h"

#include <cstdint>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {
class Collider;
class Skeleton;
}   // namespace engine

namespace game {
struct SkillCfg;
struct SkillConditionCfg;
}   // namespace game

namespace game::battle {

class AttributeComponent;
class AttributeLogicComponent;
class BaseBattle;
class BaseEffectNode;
class BuffComponent;
class DeathComponent;
class EffectHelper;
class EntityAnimatorComponent;
class EntityStateComponent;
class HitFlash;
class MonoComponent;
class MoveComponent;
class SkillHolder;
class UIComponent;
class XBattleObjData;

// An entity that fights: it belongs to a battle and a camp, has attributes, skills and buffs, and can be hurt.
// Keep an EntityRef to it across a wait or an event.
class CombatEntity : public Entity, public EffectTarget {
public:
    CombatEntity(EntityType type, BaseBattle& battle);
    ~CombatEntity() override;

    void OnRelease() override;   // ends this life: its tasks, kept subscriptions and EntityRefs
    void Clear() override;       // also destroys the scene object

    bool IsMonster() const {
        return Type == EntityType::Monster || Type == EntityType::Elite || Type == EntityType::Boss;
    }
    bool IsPirate() const { return Type == EntityType::HERO || Type == EntityType::Captain; }

    virtual int GetAttValue(AttrType type) const;
    virtual float GetAttValueF(AttrType type) const;
    float GetBaseValueF(AttrType type) const;

    // Takes the damage off the shield first, then shares it if the monster has a share buff. `from` may be null, and
    // isShare is true only for such a share. Returns whether no life is left.
    bool TakeHurt(CombatEntity* from, int damage, bool isShare = false);
    virtual void OnAfterHurt(CombatEntity* /*attacker*/) {}
    virtual bool IsDead() const;
    bool IsUnbeatable() const { return GetAttValue(AttrType::Unbeatable) > 0; }
    bool CanSeckill() const { return GetAttValue(AttrType::SeckillResist) < 1; }

    bool CanAttack() const;   // may cast: not stunned, frozen, silenced, bound, locked or switched off by CanAtk
    // May neither cast nor set off passive skills: switched off by CanAtk or CanNotAttack, whatever its state.
    bool IsCanNotAtk() const;
    bool CanPassiveNotAttack() const { return IsCanNotAtk(); }
    void SetCanAttack(bool canAttack);   // writes the attribute CanAtk
    bool CanWalk() const { return _canWalk && GetAttValue(AttrType::Dizziness) == 0; }
    void SetCanWalk(bool canWalk) { _canWalk = canWalk && Type != EntityType::HERO; }
    virtual void PauseBattle() { SetCanWalk(false); }
    virtual void UnPauseBattle() { SetCanWalk(true); }
    // Returns the entity that stands for this one afterwards.
    virtual CombatEntity* ChangeStarLv(int /*offset*/) { return this; }

    // The counters of passive skills, emptied for each life. Their name is the digits of both numbers in a row, so
    // (12, 345) and (123, 45) are one counter.
    std::optional<int> GetConditionParam(int skillID, int key) const;
    void SetConditionParam(int skillID, int key, int value);
    void IncConditionParam(int skillID, int key, int value);
    void RemoveConditionParam(int skillID, int key);
    bool IsInConditionState(const SkillConditionCfg& cfg) const;

    // insID names the skill that applies the buff.
    void AddBuff(int buffID, CombatEntity* target, CombatEntity* attacker, int insID = 0);
    void RemoveBuffBySkillId(int buffID, int skillInsId);
    // The skills of a row of SkillList.csv; empty when there is no such row.
    static std::vector<const SkillCfg*> GetSkillCfg(int skillListID);

    // In the world. Each is the object's position if the model lacks the point, and zero without an object.
    engine::Vector3 Position() const;
    engine::Vector3 AnchorPosition() const;
    engine::Vector3 AtkPoint() const;
    engine::Vector3 HitPoint() const;

    // Parts of the scene object; null where the model lacks them.
    engine::Collider* GetCollider() const { return _collider.Get(); }
    engine::Skeleton* GetMeshRenderer() const { return _skeleton.Get(); }
    XBattleObjData* GetBattleObjData() const { return _objData.Get(); }
    EffectHelper* GetEffectHelper() const { return _effectHelper.Get(); }

    void ShowFlash();
    void ShowAimEffect(bool isShow);
    void ShowEventFlag(bool isShow);
    // Shows or hides the effect that stands for an attribute, such as the ice of Frozen.
    virtual void SetAttributeEffectState(AttrType attrType, bool isEnable, int effectId);

    // AttributeComponent calls these after a write of the attribute.
    virtual void OnUpdateShieldNum() {}
    virtual void OnUpdateShieldHp() {}
    virtual void OnPoisoning(float /*oldValue*/, float /*newValue*/) {}
    virtual void OnFrostbite(float /*oldValue*/, float /*newValue*/) {}
    virtual void OnSilence(float /*oldValue*/, float /*newValue*/) {}
    virtual void OnCanAtk(float /*oldValue*/, float /*newValue*/) {}
    virtual void OnFrozen(float oldValue, float newValue) { OnMoveAttrChanged(oldValue, newValue); }
    virtual void OnDizziness(float oldValue, float newValue) { OnMoveAttrChanged(oldValue, newValue); }
    virtual void OnCobwebBinding(float oldValue, float newValue) { OnMoveAttrChanged(oldValue, newValue); }
    void OnPetrifaction(float oldValue, float newValue) { OnMoveAttrChanged(oldValue, newValue); }
    void OnLock(float oldValue, float newValue) { OnMoveAttrChanged(oldValue, newValue); }

    engine::Life& TargetLife() final { return *this; }
    Role TargetRole() const final;
    bool IsOnPlayerSide() const final { return Camp == ECamp::Player; }
    bool IsTargetDead() const final { return IsDead(); }
    engine::Node* TargetObject() const final { return EntityObj.Get(); }
    engine::Vector3 TargetHitPoint() const final { return HitPoint(); }
    void UpdateBloodBar() final;

    BaseBattle* Battle;                  // never null; auto-chess moves entities from one battle to another
    int OwnerInsID = 0;                  // the id of the combatant whose side it fights on
    int SameTargetConditionParams = 0;   // InsID of the last target that it attacked
    bool CanBeAttacked = false;          // bullets may choose it
    engine::Vector3 DefaultScale{1, 1, 1};

    // Every entity has the first three. Sides lack the next two, and the rest is for those who act, change their state,
    // die or move.
    AttributeComponent* AttrComponent = nullptr;
    SkillHolder* SkillComponent = nullptr;
    battle::BuffComponent* BuffComponent = nullptr;
    AttributeLogicComponent* AttrLogicComponent = nullptr;
    battle::UIComponent* UIComponent = nullptr;
    EntityAnimatorComponent* AnimatorComp = nullptr;
    EntityStateComponent* StateComp = nullptr;
    DeathComponent* DeathComp = nullptr;
    MoveComponent* MoveComp = nullptr;

    // Nothing in the game calls these yet.
    bool Equals(const CombatEntity* other) const { return other && other->InsID == InsID; }
    int GetPlayerInsID() const;   // the id of its camp's side in the battle on screen
    int GetBaseValue(AttrType type) const;

protected:
    void InitCoreComponents();   // attributes, skills and buffs
    // The core components and those of an entity with a scene object. ID and Type must be set.
    void InitComponents(engine::Node& object);
    void InitSkin(std::string_view skinName);
    void OnActive();
    void StopFighting();   // on its way back to the pool: hides the object and ends its skills and buffs
    void ReleaseAttributeEffects();
    // For heroes and captains, whose attribute effects are drawn at another depth and whose ice replaces the body.
    void SetHeroAttributeEffectState(AttrType attrType, bool isEnable, int effectId);
    virtual void OnTakeHurt() {}

private:
    void OnMoveAttrChanged(float oldValue, float curValue);

    bool _canWalk = true;
    engine::RecycledVector<std::pair<uint64_t, int>> _conditionParams;
    engine::RecycledVector<std::pair<AttrType, engine::Ref<BaseEffectNode>>> _attributeEffects;
    engine::Ref<MonoComponent> _mono;
    engine::Ref<XBattleObjData> _objData;
    engine::Ref<EffectHelper> _effectHelper;
    engine::Ref<HitFlash> _flash;
    engine::Ref<engine::Collider> _collider;
    engine::Ref<engine::Skeleton> _skeleton;
    engine::Ref<engine::Node> _eventFlag;
};

}   // namespace game::battle
