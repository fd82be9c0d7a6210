#pragma once

#include "engine/math/Vector.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"

// Small components for weapons, effects and map objects that act on contact.
namespace game::battle {

class BaseSkill;

// Hits an enemy each time he enters its trigger during a swing. The weapon's owner sets both fields.
class MeleeWeapon : public engine::Component {
public:
    engine::Ref<BaseSkill> WeaponSkill;
    bool IsTriggered = false;

    void OnTriggerEnter(engine::Collider& other) override;
    void OnTriggerExit(engine::Collider& other) override;
};

// A monster's cloud of particles. In every frame it hits the first pirate that they touch. No skill shows one yet.
class WuRanBullet : public engine::Component {
public:
    void Init(BaseSkill& skill);

    void OnLate() override;

private:
    engine::Ref<BaseSkill> _bulletSkill;
};

// Gives its buff to every monster that enters, provided that AttrType names an attribute.
class BattleElementTrigger : public engine::Component {
public:
    static constexpr int BuffId = 3001720;

    int AttrType = 0;

    void OnTriggerEnter(engine::Collider& other) override;
};
AUTHORED(BattleElementTrigger, AttrType)

// Keeps a collider at size zero until DelayTime after the object was shown. It then pushes bodies away.
class RepelTrigger : public engine::Component {
public:
    bool EnableTrigger = false;
    float DelayTime = 5;   // seconds

    void OnFirst() override { _hasStarted = true; }
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;

protected:
    virtual void Resize(bool isFull) = 0;

private:
    bool _hasStarted = false;   // the first wait is spent at the template's size
    bool _isCanRun = false;
    float _runTime = 0;
};

class BoxRepelTrigger : public RepelTrigger {
public:
    float SizeX = 0, SizeY = 0;

protected:
    void Resize(bool isFull) override;
};
AUTHORED(BoxRepelTrigger, EnableTrigger, DelayTime, SizeX, SizeY)

class CircleRepelTrigger : public RepelTrigger {
public:
    float Range = 3;

protected:
    void Resize(bool isFull) override;
};
AUTHORED(CircleRepelTrigger, EnableTrigger, DelayTime, Range)

// Hides its object's sprite if the flag is set, in every kind of battle.
class CheckBattleActionOnBullet : public engine::Component {
public:
    bool UnShowInPVPModel = false;

    void OnFirst() override;
};
AUTHORED(CheckBattleActionOnBullet, UnShowInPVPModel)

}   // namespace game::battle
