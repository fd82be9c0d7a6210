/*
 * Takes a reusable bullet group through its casts. Init binds a skill, places the group and picks
 * its layer and angle; DoFire waits, settles the anchor and the critical roll, and starts the
 * pattern. Meanwhile OnFrame follows the seat, aims, and parks the group when its owner is gone.
 * Skill is the state they share: the private helpers read it unchecked, so they may run only
 * between Init and Park.
 */
#include "battle/bullet/NewBulletGroup.h"

#include "battle/bullet/FireBase.h"
#include "battle/bullet/ShotBase.h"
#include "battle/bullet/SpreadPattern.h"
#include "battle/core/BaseBattle.h"
#include "battle/core/CancelTokenManager.h"
#include "battle/core/LayerUtility.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/Weapon.h"
#include "battle/entity/anim/HeroAnimatorComponent.h"
#include "battle/entity/display/XBattleObjData.h"
#include "battle/skill/TargetFactory.h"
#include "battle/skill/kinds/LaserSkill.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/task/Wait.h"
#include "tables/SkillCfg.h"

namespace game::battle {

using engine::Node;
using engine::Vector3;

namespace {

// Returns the owner's weapon in the skill's slot, or null.
Weapon* WeaponInSlot(const BaseSkill& skill) {
    const HeroEntity* hero = AsHero(skill.Owner);
    return hero ? hero->GetWeaponEntity(skill.WeaponIndex) : nullptr;
}

// A weapon adds to the rate of its own skill only.
int CritRateOf(const BaseSkill& skill) {
    const int rate = skill.Owner->GetAttValue(AttrType::CritRate);
    Weapon* weapon = WeaponInSlot(skill);
    if (!weapon || weapon->BaseSkill != &skill) return rate;
    // A negative special bonus counts as 0, so it can't lower the rate.
    return rate + weapon->GetAttrDamage(AttrType::CritRate) + std::max(weapon->GetXEquipSpecialCrit().first, 0);
}

// Returns the node that the owner's shots leave from, or null if he has no object.
Node* MuzzleOf(const BaseSkill& skill) {
    const Weapon* weapon = skill.WeaponIndex > 0 ? WeaponInSlot(skill) : nullptr;
    Node* model = (weapon ? weapon->EntityObj : skill.Owner->EntityObj).Get();
    if (!model) return nullptr;
    if (Node* point = model->Child(skill.GetSkillAnimCfg() == "SpecialAttack1" ? "AttPos1" : "AttPos")) return point;
    if (Node* point = model->Child("ImageOffset/attackPos")) return point;
    const XBattleObjData* points = skill.Owner->GetBattleObjData();
    // The attack point belongs to the owner's own data, so it isn't used once a weapon's model was
    // chosen.
    return !weapon && points && points->AttackPoint ? points->AttackPoint.Get() : model;
}

// Returns a target for each shot.
TargetList ShareOut(const BaseSkill& skill, int shotsPerTarget) {
    const CfgArray<int> filter = skill.GetFilterConditiontCfg();
    const int shots = filter.size() > 1 ? filter[1] : 1;
    TargetList shares;
    // Goes round by rounds, so that each target gets a first shot before one gets a second. Living
    // targets A, B and C with two rounds and a limit of 5 give A, B, C, A, B.
    for (int round = 0; round < shotsPerTarget; ++round) {
        for (const EntityRef& target : skill.SkillTargets)
            if (target && !target->IsDead() && int(shares.size()) < shots) shares.push_back(target);
    }
    return shares;
}

// Compares the owner and the ID, not the object, so two casts of one skill match.
bool IsSameSkill(const BaseSkill* a, const BaseSkill& b) { return a && a->Owner == b.Owner && a->ID == b.ID; }

}   // namespace

bool NewBulletGroup::Init(std::shared_ptr<BaseSkill> skill) {
    if (!_spreadPattern) return false;
    Skill = std::move(skill);
    _isAbandoned = false;
    for (const engine::Ref<FireBase>& script : _spreadPattern->FireScripts)
        if (script) script->Init(*this);
    Object().SetShown(true);
    if (!SetPosition()) return false;

    SetLayer();
    const engine::Vector2 away = (Object().Position() - Skill->Owner->AtkPoint()).Plane();
    // Taking off 90 degrees points the up axis, not the x axis, away from the owner. A group that
    // sits exactly on his attack point has no such direction and gets 0.
    if (SetTargetDirection) _lastAngle = away == engine::Vector2() ? 0 : engine::AngleOf(away) - 90;
    SetTurn(Object(), SetTargetDirection ? _lastAngle : 0);
    // A volley without a delay fires before the next frame step.
    Aim();
    return true;
}

engine::Task<> NewBulletGroup::DoFire(engine::Ref<NewBulletGroup> group, int delayShotTimeMs) {
    // This copy keeps the skill alive through the wait, in which the group may be parked or given
    // another one.
    const std::shared_ptr<BaseSkill> skill = group->Skill;
    const CombatEntity* first = skill->FirstSkillTarget();
    if (!first && (skill->Kind() == ESkillType::Trajectory || skill->Kind() == ESkillType::Targetentity)) co_return;

    // Set before the wait, so that OnFrame doesn't park the group during the delay when the owner
    // has become inactive.
    group->_volleyEndMs = engine::Clock::FixedMs() + delayShotTimeMs + group->GetVolleyMs();
    std::optional<Vector3> targetPos;
    // The anchor is taken before the wait. A target that dies during the delay still leaves a
    // point to fire at, and its pointer isn't used afterwards.
    if (const auto* laser = dynamic_cast<const LaserSkill*>(skill.get()))
        targetPos = laser->SkillPosition;
    else if (first)
        targetPos = first->HitPoint();

    if (delayShotTimeMs >= 1) {
        const bool isDue = co_await engine::Quiet(engine::Delay(delayShotTimeMs, TokenOf(CancelTokenType::Skill)));
        if (!isDue || !group || !IsSameSkill(group->Skill.get(), *skill) || !skill->IsOwnerPresent()) co_return;
        // A next or combo skill is a new object for each cast, and may have been cast again within the delay.
        if (group->Skill != skill && !group->Init(skill)) co_return;
    }
    group->TargetPos = targetPos;
    // Has to come before the pattern starts, so that the volley's shots find the result of its
    // roll.
    group->CritCheck();
    if (group->ShotsPerTarget > 0)
        group->_spreadPattern->DoFire(ShareOut(*skill, group->ShotsPerTarget), targetPos, true);
    else
        group->_spreadPattern->DoFire(skill->SkillTargets, targetPos);
}

void NewBulletGroup::CritCheck() {
    if (!CritShare) return;
    // Rates are in ten-thousandths: 2500 is a chance of 25%, and 0 never succeeds.
    const bool isCrit = engine::SharedRandom().Range(0.f, 10000.f) < float(CritRateOf(*Skill));
    CritType = isCrit ? ESkillCrit::Crit : ESkillCrit::NoCrit;
    // An extra volley comes here with the flag off. Even if it is critical it earns no further
    // one, and only turns the flag on again.
    if (isCrit && CritResetCD && _isCanCritReset)
        Spawn(*this, FireExtraVolley());
    else
        _isCanCritReset = true;
}

int NewBulletGroup::PenetrasionCount() const {
    return _spreadPattern->PenetrasionCount + Skill->Owner->GetAttValue(AttrType::BulletPenetrasionCount);
}

void NewBulletGroup::Park() {
    // Comes before the skill is released, because the attached shots that it discards take their
    // skill from this group.
    Abandon();
    Object().SetShown(false);
    Skill.reset();
    _lastAngle = 0;   // the next owner hasn't aimed yet
}

void NewBulletGroup::OnCreated() {
    const std::vector<SpreadPattern*> patterns = Object().AllBelow<SpreadPattern>(true);
    // Without a pattern Init refuses every cast. If there are several, the first one is used.
    if (patterns.empty())
        engine::Log(engine::LogLevel::Error, Object().Name(), " has no SpreadPattern");
    else
        _spreadPattern = patterns.front();
}

void NewBulletGroup::OnFrame() {
    if (!Skill) return;
    if (!Skill->IsOwnerPresent()) {
        // The firing stops at once, but the group keeps its skill until the last flying shot is
        // gone, since the shots still depend on it.
        Abandon();
        if (FlyingShots == 0) Park();
        return;
    }
    // A pirate who is gone can still set off a next skill. He counts as present for it.
    if (!Skill->Owner->IsActive && FlyingShots == 0 && engine::Clock::FixedMs() > _volleyEndMs) return Park();
    // When the seat has left the board the group stays at its last place.
    if (_seat && !IsOffBoard(*_seat)) Object().SetPosition(_seat->Position() + _seatOffset);
    if (!Skill->Battle().IsFinished()) Aim();
}

bool NewBulletGroup::SetPosition() {
    const int place = Skill->Config().SkillPosition;
    // Clears what the previous cast left, or the group would go on following that node. Places
    // other than Target and Owner set no seat, so the group stands still there.
    _seat = nullptr;
    _seatOffset = {};
    if (place == SkillPlace::NextSkill) {
        Object().SetPosition(Skill->nextSkillPos);
    } else if (place == SkillPlace::Target) {
        const CombatEntity* target = Skill->FirstSkillTarget();
        if (!target) return false;
        _seat = target->EntityObj;
        _seatOffset = target->HitPoint() - target->Position();
        Object().SetPosition(target->HitPoint());
    } else if (place == SkillPlace::Owner) {
        _seat = MuzzleOf(*Skill);
        if (!_seat) return false;
        Object().SetPosition(_seat->Position());
    } else {
        const auto points = Skill->Battle().GetTargetFactory().GetPositions(place, 1, Skill->Owner->Camp);
        // Without a point the group stays where it is, and the cast still goes on.
        if (!points.empty()) Object().SetPosition(points.front());
    }
    return true;
}

void NewBulletGroup::SetLayer() {
    const CfgArray<int> filter = Skill->GetFilterConditiontCfg();
    const auto filterIs = [&](ETargetType type) { return !filter.empty() && ETargetType(filter[0]) == type; };
    const CombatEntity& owner = *Skill->Owner;
    // The first match wins, so this filter goes before the owner's camp. A MapEntity that fits
    // none of the cases keeps the LayerIndex it had.
    if (filterIs(ETargetType::EnemySeaMonsterAndPirate))
        LayerIndex = LayerUtility::SpeEnemyBulletLayer();
    else if (owner.Camp == ECamp::Opponent)
        LayerIndex = LayerUtility::PlayerBulletLayer();
    else if (owner.IsMonster())
        LayerIndex =
            filterIs(ETargetType::Random) ? LayerUtility::SpeEnemyBulletLayer() : LayerUtility::EnemyBulletLayer();
    else if (owner.Type != EntityType::MapEntity)
        LayerIndex = LayerUtility::PlayerBulletLayer();
}

void NewBulletGroup::Aim() {
    if (!FollowTargetDirection && !ParallelTargetDirection) return;
    const CombatEntity* target = Skill->Target.Get();
    // Without a living target the group holds its last angle instead of swinging back.
    if (!target || !target->EntityObj || target->IsDead()) return SetTurn(Object(), _lastAngle);

    const Vector3 aim = AimPoint();
    const engine::Vector2 way = (aim - Object().Position()).Plane();
    // The parallel form drops the sideways part: a target 5 to the right and 8 below gives
    // straight down, plus the offset. If both flags are set, following wins.
    _lastAngle =
        FollowTargetDirection ? engine::AngleOf(way) : ParallelTargetDirectionAngleOffset + engine::AngleOf({0, way.y});
    SetTurn(Object(), _lastAngle);

    const HeroEntity* hero = AsHero(Skill->Owner);
    if (hero && hero->EntityObj && std::abs(aim.x) < 300 && aim != Vector3())
        hero->AnimatorComponent->UpdateAnimatorDir(aim.x < hero->Position().x ? -1 : 1);
}

Vector3 NewBulletGroup::AimPoint() const {
    const CombatEntity& target = *Skill->Target;
    const FireBase* script = _spreadPattern->FireScripts.empty() ? nullptr : _spreadPattern->FireScripts[0].Get();
    // The lead needs a shot speed, which is read from the first fire script only. Without a script
    // or a lead point the group aims at the target's hit point.
    if (FollowTargetDirection && IsSetAdvance && script) {
        if (const auto lead = LeadPoint(target, Object().Position(), script->AngleToPercentage(), script->ShotSpeed))
            return *lead;
    }
    return target.HitPoint();
}

int NewBulletGroup::GetVolleyMs() const {
    const SpreadPattern& pattern = *_spreadPattern;
    // A duration of 500 and 4 emitters at an interval of 50 give 700, plus two physics steps as a
    // margin.
    return pattern.ShootDuation + 2 * BasePattern::PhysicsStepMs + pattern.EmitterAmount * pattern.NextBulletInterval;
}

// Stops the firing, and ends the shots that are still attached, such as beams.
void NewBulletGroup::Abandon() {
    // OnFrame calls this in each frame while shots are still flying, so the flag limits it to one
    // run per cast. Init clears the flag.
    if (std::exchange(_isAbandoned, true) || !_spreadPattern) return;
    EndTasks();
    // Ending the tasks can cut off FireExtraVolley while it has the flag turned off, and then its
    // last line never runs.
    _isCanCritReset = true;
    _spreadPattern->StopFiring();
    for (ShotBase* shot : Object().AllBelow<ShotBase>()) shot->Discard();
}

engine::Task<> NewBulletGroup::FireExtraVolley() {
    // Lets the current volley finish first: one of 700 ms and a ResetInterval of 200 give 900.
    const int waitMs = GetVolleyMs() + ResetInterval;
    co_await engine::Delay(waitMs, TokenOf(CancelTokenType::Skill));
    _isCanCritReset = false;
    co_await DoFire(this, 0);
    // DoFire may return before its roll, for example without a target, so the flag is restored
    // here too.
    _isCanCritReset = true;
}

}   // namespace game::battle
