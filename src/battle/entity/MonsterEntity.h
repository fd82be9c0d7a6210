#pragma once

#include "battle/entity/CombatEntity.h"
#include "engine/core/Callback.h"
#include "engine/core/FunctionRef.h"
#include "engine/core/Recycling.h"
#include "engine/core/collection/OrderedMap.h"
#include "framework/table/CfgArray.h"

#include <memory>
#include <span>
#include <string>

namespace game {
struct HeroFightCfg;
struct XMonsterCfg;
}   // namespace game

namespace game::battle {

class HeroEntity;
class MonsterAnimatorComponent;
class MonsterMoveComponent;
class MonsterStateComponent;

// What a floor tile does to the monsters on it. A monster carries one such buff for each group.
struct TileFloorBuffEntry {
    int Level = 0;
    std::string FloorName;
    int BuffID = 0;
};

// A sea monster, helper or boss that marches toward the other captain. It is pooled, and each life runs
// OnActive, OnCreated, ConfigAttrFrom..., OnBorn, the march, its death and OnRelease.
class MonsterEntity final : public CombatEntity {
public:
    explicit MonsterEntity(BaseBattle& battle);
    ~MonsterEntity() override;

    void OnInit(engine::Node& object, const XMonsterCfg& config);
    // Begins a life. The row is one with the same MonsterName.
    void OnActive(BaseBattle& battle, const XMonsterCfg& config, engine::Vector3 position, ECamp camp, int ownerInsID);
    void OnCreated();
    void OnBorn();   // enters the board at its camp's gate
    void OnRelease() override;
    void OnDispose() override;

    // An attribute that the row gives as 0 is taken from the hero, or from the other monster. Quality counts from 0.
    void ConfigAttrFromHero(const XMonsterCfg& config, int quality, HeroEntity& hero);
    // The other monster's life is multiplied by powerUp[0], if there is one. The hero may be null.
    void ConfigAttrFromMoster(const XMonsterCfg& config, int quality, CombatEntity& monster, HeroEntity* hero,
                              std::span<const float> powerUp = {}, bool isCurrHP = false);
    void SetPowerUp(std::span<const float> powerUp);
    void AmendmentAttribute(AttrType type, float value);
    void SetCurrentHP2MaxHP();
    // Returns {attribute, factor} of a quality, from the hero or else from the last hero; empty when there is none.
    CfgArray<int> GetQualityAttr(const HeroEntity* hero, int quality);
    CombatEntity* ChangeStarLv(int offset) override;

    bool IsBoss() const;
    void InitSkillCD();
    void SetLocalScale(engine::Vector3 scale);
    void SetBornShow();
    void HideDecorations();   // bars, shields and the effects of its star and states, when it dies

    // Kills it without its die effect, and without counting a kill.
    void SetDead();
    // Vanishes and reappears further back. The row is a skill's Repel: kind, distance, chance, chance of a far one.
    void SetActionBack(CfgArray<int> repel);
    void SetFrozenState(bool isEnable);
    void SetPetrifactionState(bool isEnable);

    void UpdateTileFloorBuff(int effectGroup, TileFloorBuffEntry buff);
    void RemoveTileFloorBuff(int effectGroup);

    // Runs the action once, when so much time has been ticked off. The unit is the caller's.
    void SetTimeCD(int time, engine::Callback<void()> action);
    void TickTimeCD(int offsetTime);

    void PauseBattle() override;
    void UnPauseBattle() override;
    void PlayHitAnimation() override;
    void OnUpdateShieldNum() override;
    void OnUpdateShieldHp() override;
    void OnPoisoning(float oldValue, float newValue) override;
    void SetAttributeEffectState(AttrType attrType, bool isEnable, int effectId) override;

    const XMonsterCfg* Config = nullptr;
    MonsterMoveComponent* MoveComponent = nullptr;
    MonsterStateComponent* StateComponent = nullptr;
    battle::MonsterAnimatorComponent* MonsterAnimatorComponent = nullptr;
    float ColliderLength = 0;   // the diagonal of its box collider
    engine::RecycledVector<KFValue> Kvs;
    // The factors of its life and its attack, or null. It shares them with the monsters that it summons.
    std::shared_ptr<engine::RecycledVector<float>> PowerUp;
    int TreasureCount = 0;
    engine::OrderedMap<int, TileFloorBuffEntry> TileFloorBuffs;   // by effect group
    engine::Callback<void(int hp)> HPChangeAction;                // called after every hit of this life
    bool IsNeedShowDieEffect = true;
    bool IsBorn = false;
    bool IsSwallowed = false, IsSwallowing = false;
    bool HasInheritedLife = false;   // from another monster, to whom its side's cards had already given more

    // Nothing in the game calls these yet.
    void IniMonsterData(std::span<const KFValue> kvs, std::span<const float> powerUp);
    void CoinFlyToAccount(engine::Vector3 startPos, engine::Callback<void()> onArrived);

private:
    void SetConfig(const XMonsterCfg& config);
    void ReleaseBornShow();
    void InitAttr(const HeroEntity* hero);
    void ConfigAttr(const XMonsterCfg& config, int quality, const HeroEntity* hero, bool fillsHP,
                    engine::FunctionRef<int(AttrType)> inherit);
    void OnTakeHurt() override;

    const HeroFightCfg* _heroStarTable = nullptr;   // of the last hero that it was configured from
    engine::Ref<BaseEffectNode> _bornEffect;
    int _timeCD = 0;
    engine::Callback<void()> _timeCDAction;
};

inline MonsterEntity* AsMonster(CombatEntity* entity) {
    return entity && entity->IsMonster() ? static_cast<MonsterEntity*>(entity) : nullptr;
}

}   // namespace game::battle
