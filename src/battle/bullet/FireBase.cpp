/*
 * Decides in each physics step whether a fire script makes a shot, and prepares that shot.
 * OnPhysics asks IsCommanded, which follows the pattern's FireCommand, and ShootAtCurrentInterval,
 * which each subclass answers by its own rule; InstantiateShot runs only if both agree. FireBullet
 * takes its object from a pool, the bank or a fresh copy, while FireExpanding holds on to a single
 * copy. Both pass it through Arm before InitialSet, and give it its target afterwards.
 */
#include "battle/bullet/FireBase.h"

#include "battle/bullet/GlobalShotManager.h"
#include "battle/bullet/Movers.h"
#include "battle/bullet/NewBulletGroup.h"
#include "battle/bullet/ShotBase.h"
#include "battle/bullet/SpreadPattern.h"
#include "battle/core/BattleProbe.h"
#include "battle/entity/CombatEntity.h"
#include "battle/skill/BaseSkill.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/core/Log.h"
#include "engine/input/Input.h"
#include "engine/math/Numbers.h"
#include "engine/render/Particles.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"

namespace game::battle {

using engine::Node;

namespace {

void StartParticles(const ShotBase& shot) {
    if (!shot.TrailParticle && !shot.ForceEffectRotation) return;
    for (engine::Particles* particles : shot.Object().AllBelow<engine::Particles>()) {
        // The effect's zero lies 90 degrees from the shot's, so a shot turned to 90 starts its
        // particles at 0.
        if (shot.ForceEffectRotation) particles->StartRotation = TurnOf(shot.Object()) - 90;
        particles->Play();
        // Without a forced rotation only the first particle system found is played here.
        if (!shot.ForceEffectRotation) return;
    }
}

// The player's own half matters most, so the opponent's shots are fainter. A shot's look is its root or a child of it.
void QuietenForOpponent(Node& shot, const BaseSkill* skill) {
    // The alpha is written for both camps, because a reused shot may still carry the value of its
    // last use.
    const float alpha = skill && skill->Owner->Camp == ECamp::Opponent ? 0.6f : 1;
    if (auto* group = shot.Get<engine::SortingGroup>()) {
        group->Alpha = alpha;
        return;
    }
    for (Node& child : shot.Children())
        if (auto* group = child.Get<engine::SortingGroup>()) group->Alpha = alpha;
}

engine::Key CommandKey(const BasePattern& pattern) {
    return engine::FindKey(pattern.CommandKey).value_or(engine::Key::None);
}

}   // namespace

void FireBase::Init(NewBulletGroup& group) { _bulletGroup = group; }

void FireBase::SetTarget(CombatEntity* entity, Node* target) {
    _combatEntity = entity;
    _hasEntity = entity != nullptr;
    _target = target;
}

// _hasEntity tells an entity that has gone from one that was never given. After SetTarget(nullptr,
// node) the node alone is a valid target.
Node* FireBase::Target() const { return _hasEntity && !_combatEntity ? nullptr : _target.Get(); }

void FireBase::DoFire(bool value) {
    // The timers are reset for false as well as true, so a new volley never inherits a half-run
    // interval.
    firstShotCounterReset();
    _doFire = value;
}

bool FireBase::ChcekFireSuccessProbability() const {
    if (!IsUseFireSuccessProbability) return true;
    // A probability of 0 is tested apart, since a roll of 0 would pass the comparison. A value of
    // 2500 lets about a quarter of the rolls through.
    return FireSuccessProbability != 0 && engine::SharedRandom().Range(0, 10000) <= FireSuccessProbability;
}

engine::Vector2 FireBase::AngleToPercentage() const { return engine::DirectionOf(TurnOf(Object())); }

void FireBase::CopySettings(const FireBase& from) {
    Shot = from.Shot;
    ShotSpeed = from.ShotSpeed;
    LocalPitch = from.LocalPitch;
    LocalOffset = from.LocalOffset;
    makeNodeOnly = from.makeNodeOnly;
    SpriteColor = from.SpriteColor;
    SpriteOverride = from.SpriteOverride;
    // The template may have changed, so the next shot must check it again.
    _isTemplateChecked = false;
}

void FireBase::OnCreated() {
    const Node* emitter = Object().Parent();
    // The pattern is looked for exactly two levels up, on the parent of the emitter. If it isn't
    // there, _controller stays empty and OnPhysics does nothing.
    if (emitter && emitter->Parent()) _controller = emitter->Parent()->Get<BasePattern>();
    _audiosrc = Object().Get<engine::SoundPlayer>();
}

void FireBase::OnPhysics() {
    if (makeNodeOnly || !_controller) return;
    // Both questions are asked in every step, whatever the first answer is, so the timers also run
    // while nothing is commanded. IsCommanded must come first: it may reset the timers, and
    // ShootAtCurrentInterval has to see that in the same step.
    const bool isCommanded = IsCommanded();
    const bool isDue = ShootAtCurrentInterval();
    if (!isCommanded)
        OnStoppedFiring.Call();
    else if (isDue)
        InstantiateShot();
}

bool FireBase::ButtonPress() {
    if (fireType == EFireType::Script) return _doFire;
    // The step that notices the press only resets the timers. Firing starts with the next step, if
    // the key is still held.
    if (!DidKeyGoDown()) return IsKeyHeld();
    firstShotCounterReset();
    return false;
}

bool FireBase::ButtonPressAutoHold() { return AutoHoldTemplate(DidKeyGoDown()); }

bool FireBase::IsKeyHeld() const { return engine::Input::IsHeld(CommandKey(*_controller)); }

// A frame has no physics step or several, so Input::WentDown would miss presses or see them twice.
bool FireBase::DidKeyGoDown() {
    const int presses = engine::Input::CountPresses(CommandKey(*_controller));
    // The first call after OnEnabled compares the count with itself and returns false, so presses
    // made while the script was disabled don't fire. Several presses between two calls count as
    // one.
    return std::exchange(_keyPresses, presses).value_or(presses) != presses;
}

bool FireBase::CheckShotTemplate() {
    // The flag is set before the check, so a failure is remembered too and the error isn't
    // repeated in each step.
    if (std::exchange(_isTemplateChecked, true)) return _hasShotTemplate;
    _hasShotTemplate = Shot && Shot->Root().Get<ShotBase>();
    if (!_hasShotTemplate)
        engine::Log(engine::LogLevel::Error, "A fire script of ",
                    (_bulletGroup ? _bulletGroup->Object() : Object()).Name(), " has no shot template");
    return _hasShotTemplate;
}

ShotBase& FireBase::Arm(Node& object, int orderOffset) {
    ShotBase& shot = *object.Get<ShotBase>();
    if (_bulletGroup && !shot.KeepsLayer()) object.SetLayer(_bulletGroup->LayerIndex);
    object.SetPosition(Object().Position());
    object.SetShown(true);

    shot.Emitter = Object();
    shot.FiringScript = this;
    shot.SetGroup(_bulletGroup.Get());
    QuietenForOpponent(object, shot.Skill());
    shot.ShotSpeed = shot.AdvanceShotSpeed = ShotSpeed;
    shot.Trajectory = AngleToPercentage();
    shot.ExitPoint = (_controller ? _controller->ExitPointOffset : 0) + LocalOffset;
    shot.OriPosition = Object().Position();
    if (const auto* group = object.Get<engine::SortingGroup>()) {
        shot.sortLayer = group->Layer;
        shot.sortOrder = group->SortingOrder;
    } else if (const auto* indicator = Object().Get<engine::SpriteRenderer>()) {
        shot.sortLayer = indicator->Layer;
        // With an indicator at FirstSortOrder + 3 and an offset of 5, the shot gets 8. A shot with
        // its own SortingGroup keeps that group's order and ignores the offset.
        shot.sortOrder = orderOffset + indicator->SortingOrder - BasePattern::FirstSortOrder;
    }
    BattleProbe::Ins().ShotFired(object);
    return shot;
}

CombatEntity* FireBase::TargetEntity() const { return _combatEntity.Get(); }

bool FireBase::IsCommanded() {
    switch (_controller->FireCommand) {
        case CommandType::Manual:
            return ButtonPress();
        case CommandType::ManualAutoHold:
            return ButtonPressAutoHold();
        case CommandType::Automatic:
            return AutoFire();
        case CommandType::AutomaticAutoHold:
            return AutoHoldTemplate(_controller->TriggerAutoFire);
    }
    return false;
}

bool FireBase::AutoFire() {
    const bool wasTriggered = std::exchange(_triggered, _controller->TriggerAutoFire);
    // The timers are held at their start while the trigger is off and once more in the step in
    // which it comes on, so the first shot of a volley is due at once.
    if (!_triggered || !wasTriggered) firstShotCounterReset();
    return _triggered;
}

bool FireBase::AutoHoldTemplate(bool command) {
    // One command latches _autoHold, and firing goes on for AutoHoldDuration even if the command
    // ends. Further commands in that time don't extend it. At the end TriggerAutoFire is cleared,
    // so an automatic pattern must be triggered again.
    if (command || _autoHold) {
        if (!std::exchange(_autoHold, true)) firstShotCounterReset();
        if (!_autoHoldCounter.Run(_controller->AutoHoldDuration)) return true;
    }
    _autoHold = false;
    _controller->TriggerAutoFire = false;
    _autoHoldCounter.Reset();
    return false;
}

FireBullet::FireBullet() = default;
FireBullet::~FireBullet() = default;

void FireBullet::InstantiateShot() {
    if (!CheckShotTemplate()) return;
    GlobalShotManager& global = GlobalShotManager::Instance();
    GlobalShotBank& bank = GlobalShotBank::Instance();

    // A shot returns to where it came from. One with another sprite must not get into the bank.
    const bool hasOwn = _pool && _pool->ParkedCount() > 0;
    // The order of choice is a shot waiting in the script's own pool, then the bank, then a new
    // one. The bank also serves scripts without BankingEnabled as long as it has this template in
    // stock.
    const bool isBanked = !hasOwn && !SpriteOverride && (BankingEnabled || bank.ContainsShot(*Shot));
    Node& object = isBanked         ? bank.RemoveFromPool(Shot)
                   : PoolingEnabled ? Pool().Get(*Shot)
                                    : engine::Scene::Copy(*Shot);
    object.SetParent(&global.ShotRoot(), false);

    // ShotOverlap is 1 or -1, so each shot is drawn one place above or below the one before. The
    // third shot of an Under script has an offset of -3.
    _increment += int(ShotOverlap);
    ShotBase& shot = Arm(object, _increment);
    // This is written for unbanked shots too, because a reused shot may hold an old value.
    shot.BankedAs = isBanked ? Shot.get() : nullptr;
    shot.ParentToEmitter = ParentToEmitter;
    shot.TowardsTargetAlways = Target();
    if (PoolingEnabled) ++global.ActiveBullets;
    shot.InitialSet();
    if (_audiosrc) _audiosrc->Source.Play();
    shot.SetTarget(TargetEntity(), Target());
    StartParticles(shot);
}

void FireBullet::CopySettings(const FireBase& from) {
    FireBase::CopySettings(from);
    // From another kind of fire script only the shared settings can be taken.
    const auto* bullet = dynamic_cast<const FireBullet*>(&from);
    if (!bullet) return;
    ParentToEmitter = bullet->ParentToEmitter;
    IgnoreGlobalRateScale = bullet->IgnoreGlobalRateScale;
    ShotRate = bullet->ShotRate;
    PauseRate = bullet->PauseRate;
    PauseLength = bullet->PauseLength;
    ShotOverlap = bullet->ShotOverlap;
    PoolingEnabled = bullet->PoolingEnabled;
    AutoPool = bullet->AutoPool;
    AutoPoolOverride = bullet->AutoPoolOverride;
    BankingEnabled = bullet->BankingEnabled;
}

void FireBullet::OnFirst() {
    if (PoolingEnabled && Shot) initPool();
}

void FireBullet::firstShotCounterReset() {
    _shotRateCounter.ForceFlag(float(ShotRate + 1));
    _pauseRateCounter.Reset();
    _pauseLengthCounter.Reset();
}

bool FireBullet::ShootAtCurrentInterval() {
    const auto rate = float(ShotRate);
    // A higher RateScale shortens the interval: a ShotRate of 12 at a scale of 2 fires every 6
    // ticks.
    _shotRateCounter.Run(IgnoreGlobalRateScale ? rate : rate / GlobalShotManager::Instance().RateScale);
    if (PauseRate == 100) return _shotRateCounter.Flag;

    // Firing lasts PauseRate plus one shot interval, so 50 and 10 give 60 ticks. Then the flag is
    // forced to stay up while _pauseLengthCounter runs, and no shot is due. When that has finished
    // too, all three timers start over together.
    _pauseRateCounter.Run(PauseRate + rate);
    if (_pauseLengthCounter.Flag) {
        for (Timer* timer : {&_shotRateCounter, &_pauseRateCounter, &_pauseLengthCounter}) timer->Reset();
        return false;
    }
    if (!_pauseRateCounter.Flag) return _shotRateCounter.Flag;
    _pauseLengthCounter.Run(float(PauseLength));
    _pauseRateCounter.ForceFlag(PauseRate + rate + 1);
    return false;
}

void FireBullet::OnBulletCountChanged(int shootDuationMs) {
    // For 1000 ms and 5 bullets, (60 + 2) / 4 gives 15 ticks; an odd number is raised to the next
    // even one, 16, and less 4 the rate is 12.
    const int ticks = BulletCount > 1 ? (shootDuationMs * 6 / 100 + 2) / (BulletCount - 1) : 0;
    ShotRate = BulletCount > 1 ? ticks + ticks % 2 - 4 : 1000;
    PauseRate = 100;
    PauseLength = 1;
}

void FireBullet::initPool() {
    int count = AutoPoolOverride;
    if (count < 1 && AutoPool && ShotRate > 0) {
        // A speed of 40 and a rate of 6 give 60 / 6 * 3 = 30. With a PauseRate of 100 and a
        // PauseLength of 20 that falls by 3 to 27, and 7 shots in the bank would leave 20 to make.
        const float inFlight = (100 - ShotSpeed) / float(ShotRate) * 3;
        count = engine::ToInt(PauseRate * (inFlight - inFlight * float(PauseLength) / 100 * 0.5f) / 100);
    }
    count -= GlobalShotBank::Instance().ShotCount(*Shot);
    // All copies are taken before any is released; otherwise Get could hand out the same one
    // again.
    for (int made = 0; made < count; ++made) Pool().Get(*Shot);
    if (_pool) _pool->ReleaseAll();
}

NodePool& FireBullet::Pool() {
    if (!_pool) _pool = std::make_unique<NodePool>("Pool", &Object());
    return *_pool;
}

void FireExpanding::InstantiateShot() {
    if (!CheckShotTemplate()) return;
    _shotRef = engine::Scene::Copy(*Shot, &Object());
    ShotBase& shot = Arm(*_shotRef, 0);
    shot.InitialSet();

    if (_audiosrc) {
        _audiosrc->Source.SetMute(false);
        _audiosrc->Source.SetLoop(true);
        _audiosrc->Source.Play();
        // OnStoppedFiring is called in every idle step, so the hook ends itself after the first.
        // The next shot adds it again.
        _muteAudio = OnStoppedFiring.Add([this] {
            if (_audiosrc) _audiosrc->Source.Stop();
            _muteAudio.End();
        });
    }
    shot.SetTarget(TargetEntity(), Target());
    if (auto* turret = Object().Above<TurretFollower>()) turret->SetTarget(TargetEntity(), Target());
}

bool FireExpanding::ShootAtCurrentInterval() {
    // A new shot is due only when the last one is gone or has been moved under a node named
    // Packet.
    return !_shotRef || (_shotRef->Parent() && _shotRef->Parent()->Name() == "Packet");
}

// There is no rate timer to reset here, so a held key counts from the very step of the press.
bool FireExpanding::ButtonPress() { return fireType == EFireType::Script ? FireBase::ButtonPress() : IsKeyHeld(); }

bool FireExpanding::ButtonPressAutoHold() {
    return fireType == EFireType::Script ? FireBase::ButtonPress() : FireBase::ButtonPressAutoHold();
}

}   // namespace game::battle
