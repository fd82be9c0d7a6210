#pragma once

#include "battle/bullet/BulletTools.h"
#include "battle/entity/EntityRef.h"
#include "engine/core/event/Hooks.h"
#include "engine/scene/Template.h"

#include <memory>
#include <optional>

namespace engine {
class SoundPlayer;
}

namespace game {
class NodePool;
}

namespace game::battle {

class BasePattern;
class NewBulletGroup;
class ShotBase;

ENUM(ParentType, never, always, whileShotHeld)
ENUM(EFireType, Script, Input)   // what the manual commands follow: the pattern's volley, or its key
ENUM(EShotOverlap, Under = -1, Over = 1)

// A fire script sits on an emitter's point. In each physics step in which its pattern's command holds and its own timer
// allows, it makes a shot.
class FireBase : public engine::Component {
public:
    void Init(NewBulletGroup& group);
    void SetTarget(CombatEntity* entity, engine::Node* target);
    engine::Node* Target() const;   // null once the entity has been released
    void DoFire(bool value);
    bool ChcekFireSuccessProbability() const;
    engine::Vector2 AngleToPercentage() const;   // the direction in which it points
    virtual void InstantiateShot() = 0;
    virtual void CopySettings(const FireBase& from);

    void OnCreated() override;
    void OnEnabled() override { _keyPresses.reset(); }
    void OnPhysics() override;

    engine::TemplatePtr Shot;
    float ShotSpeed = 30;
    float LocalPitch = 0;        // degrees
    float LocalOffset = 0;       // added to the pattern's ExitPointOffset
    bool makeNodeOnly = false;   // only marks a position
    engine::Color SpriteColor = engine::White;
    engine::SpritePtr SpriteOverride;
    bool IsUseFireSuccessProbability = false;
    int FireSuccessProbability = 10000;
    EFireType fireType = EFireType::Input;

    engine::HookList OnStoppedFiring;   // in every physics step in which the command doesn't hold

protected:
    virtual void firstShotCounterReset() {}
    virtual bool ShootAtCurrentInterval() = 0;
    virtual bool ButtonPress();
    virtual bool ButtonPressAutoHold();
    bool IsKeyHeld() const;
    bool DidKeyGoDown();   // since it was last asked

    // Returns false, and logs it once, if there is no template with a shot component.
    bool CheckShotTemplate();
    // Shows the object and sets the fields that all shots need. `orderOffset` is added to its place in the drawing
    // order.
    ShotBase& Arm(engine::Node& object, int orderOffset);
    CombatEntity* TargetEntity() const;

    engine::Ref<engine::SoundPlayer> _audiosrc;

private:
    bool IsCommanded();
    bool AutoFire();
    bool AutoHoldTemplate(bool command);

    engine::Ref<BasePattern> _controller;
    engine::Ref<NewBulletGroup> _bulletGroup;
    EntityRef _combatEntity;
    engine::Ref<engine::Node> _target;
    Timer _autoHoldCounter;
    std::optional<int> _keyPresses;   // when DidKeyGoDown was last asked
    bool _hasEntity = false;
    bool _doFire = false, _autoHold = false, _triggered = false;
    bool _isTemplateChecked = false, _hasShotTemplate = false;
};

// Fires bullets at a rate. They come from the shared bank, from a pool of its own, or are made again each time.
class FireBullet : public FireBase {
public:
    FireBullet();
    ~FireBullet() override;

    void InstantiateShot() override;
    void CopySettings(const FireBase& from) override;

    void OnFirst() override;

    ParentType ParentToEmitter = ParentType::never;
    bool IgnoreGlobalRateScale = false;
    int BulletCount = 1;
    int ShotRate = 0;      // ticks between two shots
    float PauseRate = 0;   // ticks of firing before a pause; 100 never pauses
    int PauseLength = 0;   // ticks
    EShotOverlap ShotOverlap = EShotOverlap::Over;
    bool PoolingEnabled = false;
    bool AutoPool = false;      // fills the pool at the start, by the rates
    int AutoPoolOverride = 0;   // or with this many
    bool BankingEnabled = false;

    // Nothing in the game calls this yet.

    // Sets the rates so that a volley of this length holds BulletCount shots.
    void OnBulletCountChanged(int shootDuationMs);

protected:
    void firstShotCounterReset() override;
    bool ShootAtCurrentInterval() override;

private:
    void initPool();
    NodePool& Pool();

    std::unique_ptr<NodePool> _pool;
    Timer _shotRateCounter, _pauseRateCounter, _pauseLengthCounter;
    int _increment = 0;
};
AUTHORED(FireBullet, Shot, ShotSpeed, LocalPitch, LocalOffset, makeNodeOnly, SpriteColor, SpriteOverride,
         IsUseFireSuccessProbability, FireSuccessProbability, fireType, ParentToEmitter, IgnoreGlobalRateScale,
         BulletCount, ShotRate, PauseRate, PauseLength, ShotOverlap, PoolingEnabled, AutoPool, AutoPoolOverride,
         BankingEnabled)

// Keeps one long-lived shot, such as a laser, on its point while it fires.
class FireExpanding : public FireBase {
public:
    void InstantiateShot() override;

protected:
    bool ShootAtCurrentInterval() override;
    bool ButtonPress() override;
    bool ButtonPressAutoHold() override;

private:
    engine::Ref<engine::Node> _shotRef;
    engine::Subscription _muteAudio;
};
AUTHORED(FireExpanding, Shot, ShotSpeed, LocalPitch, LocalOffset, makeNodeOnly, SpriteColor,
         IsUseFireSuccessProbability, FireSuccessProbability, fireType)

}   // namespace game::battle
