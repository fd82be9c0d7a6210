#pragma once

#include "battle/entity/CombatEntity.h"

#include <limits>
#include <memory>

namespace game {
struct HeroCfg;
struct HeroData;
struct HeroFightCfg;
}   // namespace game

namespace game::battle {

class BattleBlock;
class HeroAnimatorComponent;
class HeroStateComponent;
class Weapon;

// A pirate on a cell of the board. He never walks; his star decides his model, skills and attack.
class HeroEntity final : public CombatEntity {
public:
    static constexpr int NoBlock = std::numeric_limits<int>::max();

    HeroEntity(BaseBattle& battle, ECamp camp, int star);
    ~HeroEntity() override;

    void OnInit(engine::Node& object, std::shared_ptr<game::HeroData> heroData, std::string_view skinName,
                const HeroFightCfg& heroFight);
    void OnRelease() override;

    bool IsMaxLv() const;
    BattleBlock* GetBlock() const;   // null when he stands on no cell
    Weapon* GetWeaponEntity(int /*index*/ = 0) const { return WeaponEntity.get(); }
    void UpdateScale(float otherRate);

    // Replaces him by a new hero on the same cell and returns that one. This entity is released by then.
    CombatEntity* ChangeStarLv(int offset) override;

    void PauseBattle() override;
    void UnPauseBattle() override;
    void OnFrostbite(float oldValue, float newValue) override;
    void SetAttributeEffectState(AttrType attrType, bool isEnable, int effectId) override;

    std::shared_ptr<game::HeroData> HeroData;
    const HeroCfg* Config = nullptr;
    const HeroFightCfg* HeroFight = nullptr;
    HeroAnimatorComponent* AnimatorComponent = nullptr;
    HeroStateComponent* StateComponent = nullptr;
    int CurStar;                // from 1
    int BlockIndex = NoBlock;   // set by the registry
    std::unique_ptr<Weapon> WeaponEntity;
    engine::Ref<BaseEffectNode> ParrotEffectNode;

    // Nothing in the game calls this yet.
    int GetStar() const { return CurStar; }

private:
    void InitAttribute();
    void InitSkills();
    void OnActive();
    void OnTakeHurt() override;

    BaseComponent* _skillAI = nullptr;
};

inline HeroEntity* AsHero(CombatEntity* entity) {
    return entity && entity->Type == EntityType::HERO ? static_cast<HeroEntity*>(entity) : nullptr;
}

}   // namespace game::battle
