#pragma once

#include "battle/entity/EntityRef.h"
#include "battle/entity/attribute/AttributeComponent.h"

#include <utility>

namespace engine {
class Node;
}

namespace game {
struct WeaponCfg;
struct XEquipCfg;
}   // namespace game

namespace game::battle {

class BaseSkill;
class HeroEntity;

// An item that a hero can carry, with attributes and a shooting point of its own. No battle hands one out yet.
class Weapon {
public:
    void OnInit(HeroEntity& hero);
    void OnActive() { IsActive = true; }
    void OnRelease() { IsActive = false; }
    void SetCfg(const WeaponCfg* weaponCfg) { WeaponConfig = weaponCfg; }
    void SetSkill(battle::BaseSkill* skill) { BaseSkill = skill; }

    engine::Vector3 Position() const;
    engine::Vector3 ShootPosition() const { return Position(); }

    void UpdateAttribute();   // from EquipConfig
    int GetAttrDamage(AttrType type) { return AttributeComponent.GetValue(type); }
    int GetWeaponDamageType() const;
    // The two numbers of a weapon whose special is the critical hit, the second as a fraction; otherwise zeros.
    std::pair<int, float> GetXEquipSpecialCrit() const;

    int Index = 0;   // its slot on the hero
    bool IsActive = false;
    int EquipId = 0;
    HeroEntity* Hero = nullptr;
    engine::Ref<engine::Node> EntityObj;   // the shooting point
    battle::BaseSkill* BaseSkill = nullptr;
    EntityRef TargetEntity;
    battle::AttributeComponent AttributeComponent;
    const XEquipCfg* EquipConfig = nullptr;
    const WeaponCfg* WeaponConfig = nullptr;
};

}   // namespace game::battle
