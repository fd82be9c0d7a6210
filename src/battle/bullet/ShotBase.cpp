#include "battle/bullet/ShotBase.h"

#include "battle/bullet/GlobalShotManager.h"
#include "battle/bullet/NewBulletGroup.h"
#include "battle/core/BaseBattle.h"
#include "battle/core/LayerUtility.h"
#include "battle/entity/CombatEntity.h"
#include "battle/entity/MonoComponent.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/display/XBattleObjData.h"
#include "battle/skill/BaseSkill.h"
#include "battle/skill/TargetFactory.h"
#include "engine/physics/Collider.h"
#include "engine/render/SpriteRenderer.h"
#include "tables/SkillCfg.h"

namespace game::battle {

using engine::Node;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr float endCheckInterval = 0.2f;
constexpr int luckyBounceCount = 4;   // the maximum of a shot that bounces by chance

float Share(int count, const CombatEntity& owner, AttrType perCount) {
    return float(int64_t(count) * owner.GetAttValue(perCount)) / 10000.f;
}

}   // namespace

std::optional<Vector3> LeadPoint(const CombatEntity& target, Vector3 from, Vector2 direction, float shotSpeed) {
    const float speed = float(target.GetAttValue(AttrType::Speed)) / 10000.f;
    if (!target.CanWalk() || speed <= 0 || shotSpeed == 0) return std::nullopt;
    Vector3 point = target.Position();
    point.y -= speed * std::abs((point.x - from.x) / shotSpeed * direction.x);
    return point;
}

void ShotBase::InitialSet() {
    ResetLaunch();
    Node& emitter = *Emitter;
    Object().SetPosition(emitter.ToWorld({ExitPoint, 0, 0}));
    if (InheritStartRotation) SetTurn(Object(), TurnOf(emitter) - (emitter.WorldScale().x > 0 ? 0 : 180));

    Object().SetParent(IsDetached() ? &GlobalShotManager::Instance().ShotRoot() : &emitter);
    if (ParentToEmitter == ParentType::whileShotHeld)
        _unParent = FiringScript->OnStoppedFiring.Add([this] { UnParent(); });
    _variant = GetChangeMultiplierNum();
    if (rend) setSprite();
}

void ShotBase::SetGroup(NewBulletGroup* group) {
    LeaveGroupCount();
    _bulletGroup = group;
    _skill = group ? group->Skill : nullptr;
    if (!group) return;
    CritType = group->CritType;
    ++group->FlyingShots;
    _isCounted = true;
}

NewBulletGroup* ShotBase::BulletGroup() const { return _bulletGroup.Get(); }

BaseSkill* ShotBase::Skill() const { return _bulletGroup && !_bulletGroup->IsParked() ? _skill.get() : nullptr; }

void ShotBase::OnHit(Node& other, Vector2, float dmgAddition) {
    CombatEntity* target = OnHitCheck(other);
    if (!target || (HitsOnlyItsTarget && target->EntityObj != TowardsTargetAlways)) return;
    const std::shared_ptr<BaseSkill> skill = _skill;
    ++curCollisionCount;
    TowardsTargetAlways = nullptr;
    skill->SetAttackSameTargetTimes(skill->Owner, target);
    SkillConditionLogic::Ins().AttackSameTarget(skill->Owner, target);
    if (_variant) dmgAddition += _variant->ChangeMultiplierNum;

    switch (BulletHurtType(skill->Config().HurtType)) {
        case BulletHurtType::Area:
            return skill->OnCollisionEnter(*skill->Owner, *target, dmgAddition, CritType);
        case BulletHurtType::OnlyOne:
            if (curCollisionCount != 1) return;
            skill->OnCollisionEnter(*skill->Owner, *target, dmgAddition, CritType);
            RePoolOrDestroy();
            return OnHitDestroy();
        case BulletHurtType::MaxCount:
            return HitAndPierce(*target, dmgAddition);
        case BulletHurtType::Distance:
            return;
        case BulletHurtType::MaxCatapultCount:
            return HitAndBounce(*target, dmgAddition);
    }
}

CombatEntity* ShotBase::OnHitCheck(Node& other) {
    const BaseSkill* skill = Skill();
    if (skill && !skill->Battle().InBattle()) return nullptr;
    CombatEntity* target = MonoComponent::EntityOf(other);
    if (!target && !_isIgnoreObstacle && other.Layer() == LayerUtility::ObstacleLayer()) RePoolOrDestroy();
    return skill && target && target->Camp != skill->Owner->Camp ? target : nullptr;
}

void ShotBase::RePoolOrDestroy() {
    _catapultEntityList.clear();
    if (const std::shared_ptr<BaseSkill> skill = Skill() ? _skill : nullptr) {
        const Vector3 position[] = {Object().Position()};
        if (curCollisionCount == 0)
            skill->CheckNextSkill(skill->Owner, position, ConditionKind::Event, int(ConditionType::BulletMiss));
        skill->OnShootFinished(position);
    }
    Discard();
}

void ShotBase::Discard() {
    if (std::exchange(_poolOrDestroyTriggered, true)) return;
    --GlobalShotManager::Instance().ActiveBullets;
    RePool();
    Node& object = Object();
    if (!NodePool::IsInUse(object)) {
        object.SetShown(false);
        return engine::Scene::Destroy(&object);
    }
    // Parking keeps the local position, but code that runs later in this frame still asks for the world position.
    const Vector3 position = object.Position();
    if (BankedAs)
        GlobalShotBank::Instance().AddToPool(object, *BankedAs);
    else
        NodePool::Release(object);
    object.SetPosition(position);
}

void ShotBase::OnEnabled() {
    _passTime = _lastCheckTime = 0;
    curCollisionCount = _hasCatapultCount = _hasCatapultOnTheWallCount = _hasCatapultOnTheScreenCount = 0;
    TowardsTarget = TowardsTargetAlways = nullptr;
    IsTowardsTarget = IsTowardsPlayer = false;
}

void ShotBase::OnDisabled() {
    _unParent.End();
    LeaveGroupCount();
}

void ShotBase::OnPhysics() {
    OnOutBounds();
    UpdateScaledSpeed();
}

void ShotBase::OnFrame() {
    UpdateLook();
    if (!HasEnded()) Move();
    if (!HasEnded()) OnMoved();
}

void ShotBase::OnTriggerEnter(engine::Collider& other) {
    OnHit(other.Object(), other.ClosestPoint(PlanePosition()), 0);
}

void ShotBase::OnCollisionEnter(const engine::Collision& collision) {
    Node& other = collision.Other.Object();
    if (IsCatapultOnTheWall && _hasCatapultOnTheWallCount < CatapultOnTheWallCount &&
        other.Layer() == LayerUtility::AirWallLayer()) {
        PerformReboundAction(collision.Normal);
        ++_hasCatapultOnTheWallCount;
    } else {
        OnHit(other, collision.Point, 0);
    }
}

void ShotBase::OnOutBounds() {
    if (FlyTime >= Forever) return;
    _passTime += engine::Clock::Dt();
    if (_passTime - _lastCheckTime < endCheckInterval) return;
    _lastCheckTime = _passTime;
    if (_passTime >= FlyTime || CalcObject::IsOutRange(Object(), OriPosition.Plane(), Range) ||
        (IsCheckOffScreen && !_isSummon && CalcObject::IsOutBounds(Object())))
        RePoolOrDestroy();
}

void ShotBase::UnParent() {
    _unParent.End();
    Object().SetParent(&GlobalShotManager::Instance().ShotRoot());
}

void ShotBase::ResetLaunch() {
    _isSummon = Skill() && Skill()->Owner->Type == EntityType::Summon;
    _eventCounter.Reset();
    _poolOrDestroyTriggered = _emitterDestroyedFlag = false;
    _catapultEntityList.clear();
    rend = Object().Get<engine::SpriteRenderer>();
    UpdateScaledSpeed();
}

Vector2 ShotBase::PlanePosition() const { return Object().Position().Plane(); }

void ShotBase::MoveBy(Vector2 way) { Object().SetPosition(Object().Position() + way.WithZ()); }

void ShotBase::MoveTo(Vector2 position) { Object().SetPosition(position.WithZ(Object().Position().z)); }

void ShotBase::UpdateScaledSpeed() {
    scale = IgnoreGlobalSpeedScale ? 1 : GlobalShotManager::Instance().SpeedScale;
    scaledSpeed = scale * ShotSpeed;
}

bool ShotBase::PerformCatapultAction(bool isFromPlayer) {
    const BaseSkill* skill = Skill();
    if (!skill) return false;
    std::erase_if(_catapultEntityList, [](const EntityRef& hit) { return !hit || hit->IsDead(); });

    TargetFactory& finder = skill->Battle().GetTargetFactory();
    const ECamp camp = skill->Owner->Camp;
    const CombatEntity* next = finder.SelectTarget(*skill, Object().Position(), OtherCamp(camp), _catapultEntityList);
    if (!next && _catapultEntityList.size() >= 2) next = _catapultEntityList.front().Get();
    if (!next) {
        if (!IsCatapultPlayer || MaxCatapultCount() - _hasCatapultCount < 2) return false;
        if (!isFromPlayer)
            next = finder.SelectHeroTarget(*skill, camp);
        else if (!_catapultEntityList.empty())
            next = _catapultEntityList.front().Get();
        IsTowardsPlayer = !isFromPlayer;
        if (!next) return false;
    }

    Trajectory = (next->HitPoint().Plane() - PlanePosition()).Normalized();
    SetTurn(Object(), engine::AngleOf(Trajectory));
    const XBattleObjData* points = next->GetBattleObjData();
    TowardsTarget = points && points->AttackPoint ? points->AttackPoint : next->EntityObj;
    IsTowardsTarget = true;
    return true;
}

void ShotBase::PerformReboundAction(Vector2 normal) {
    const Vector2 direction = engine::DirectionOf(TurnOf(Object()));
    Trajectory = direction - 2 * Dot(direction, normal) * normal;
    SetTurn(Object(), engine::AngleOf(Trajectory));
}

void ShotBase::PerformScreenRebound(Vector2 normal, bool isConsumeCount) {
    if (isConsumeCount && _hasCatapultOnTheScreenCount >= CatapultOnTheScreenCount) return;
    if (isConsumeCount) ++_hasCatapultOnTheScreenCount;
    PerformReboundAction(normal);
}

bool ShotBase::IsEmitterDestroyedOnce() { return !Emitter && !std::exchange(_emitterDestroyedFlag, true); }

void ShotBase::setSprite() {
    rend->SetEnabled(IsUseDefaultSprite);
    if (!IsUseDefaultSprite) return;
    if (_variant && _variant->Sr)
        rend->Sprite = _variant->Sr;
    else if (FiringScript->SpriteOverride)
        rend->Sprite = FiringScript->SpriteOverride;
    else if (!ChangeMultiplier.empty())   // an earlier flight may have shown a variant
        rend->Sprite = FiringScript->Shot->Root().Get<engine::SpriteRenderer>()->Sprite;
    rend->Tint = FiringScript->SpriteColor;
    rend->Layer = sortLayer;
    rend->SortingOrder = sortOrder;
}

const ChangeMultiplierData* ShotBase::GetChangeMultiplierNum() const {
    if (ChangeMultiplier.empty()) return nullptr;
    const int roll = engine::SharedRandom().Range(0, 10000);
    int sum = 0;
    for (const ChangeMultiplierData& variant : ChangeMultiplier) {
        if (sum < roll && roll <= sum + variant.ChangeMultiplierProbability) return &variant;
        sum += variant.ChangeMultiplierProbability;
    }
    return nullptr;
}

void ShotBase::HitAndPierce(CombatEntity& target, float dmgAddition) {
    BaseSkill& skill = *Skill();
    const int most = _bulletGroup->PenetrasionCount();
    if (curCollisionCount <= most) {
        dmgAddition += Share(curCollisionCount - 1, *skill.Owner, AttrType::PenetrasionDmgInc);
        skill.OnCollisionEnter(*skill.Owner, target, dmgAddition, CritType);
    }
    if (curCollisionCount < most) return;
    RePoolOrDestroy();
    OnHitDestroy();
}

void ShotBase::HitAndBounce(CombatEntity& target, float dmgAddition) {
    IsTowardsPlayer = false;
    if (!IsNeedCatapult()) return RePoolOrDestroy();

    BaseSkill& skill = *Skill();
    dmgAddition += Share(_hasCatapultCount, *skill.Owner, AttrType::CatapultDmgInc);
    skill.OnCollisionEnter(*skill.Owner, target, dmgAddition, CritType);
    if (std::ranges::find(_catapultEntityList, EntityRef(target)) == _catapultEntityList.end())
        _catapultEntityList.push_back(target);
    if (!PerformCatapultAction(false)) RePoolOrDestroy();
    if (++_hasCatapultCount > MaxCatapultCount()) RePoolOrDestroy();
}

bool ShotBase::IsNeedCatapult() {
    if (IsCatapult) return MaxCatapultCount() >= _hasCatapultCount;
    if (ProbabilityCatapult <= 0 || ProbabilityCatapult < float(engine::SharedRandom().Range(0, 10001))) return false;
    _hasCatapultCount = 0;
    _maxCatapultCount = luckyBounceCount;
    return true;
}

int ShotBase::MaxCatapultCount() {
    if (_maxCatapultCount < 1)
        _maxCatapultCount = CatapultCount + (Skill() ? Skill()->Owner->GetAttValue(AttrType::BulletCatapultCount) : 0);
    return _maxCatapultCount;
}

void ShotBase::LeaveGroupCount() {
    if (std::exchange(_isCounted, false) && _bulletGroup) --_bulletGroup->FlyingShots;
}

}   // namespace game::battle
